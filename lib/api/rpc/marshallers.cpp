// The marshallers that the toolkit exports for other programs' stubs. Its own use lib/wire.
#include "orvex/rpc.h"
#include "platform/base/memory.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstring>

namespace {

void PutWord(uint8_t* position, uint16_t value)
{
    position[0] = value >> 8;
    position[1] = value & 0xFF;
}

uint16_t WireSize(std::string_view text)
{
    return 2 + text.size() + text.size() % 2;
}

std::string_view CountedString(const uint8_t* position)
{
    return {reinterpret_cast<const char*>(position + 2), static_cast<size_t>(position[0] << 8 | position[1])};
}

std::string_view Cut(std::string_view text, uint16_t limit)
{
    return text.substr(0, std::max(limit - 1, 0));
}

} // namespace

void WINAPI _Header(uint8_t* buffer, uint16_t type, uint16_t procedure, uint16_t value)
{
    PutWord(buffer + offsetof(VEV_RPC_HEADER, type), type);
    PutWord(buffer + offsetof(VEV_RPC_HEADER, notice), type == VEV_RPC_NOTICE ? value : 0);
    if (type == VEV_RPC_REJECTION || type == VEV_RPC_ERROR)
        PutWord(buffer + offsetof(VEV_RPC_HEADER, interfaceId), value);
    if (type == VEV_RPC_CALL) {
        PutWord(buffer + offsetof(VEV_RPC_HEADER, interfaceId), 0);
        PutWord(buffer + offsetof(VEV_RPC_HEADER, reserved), 0);
        PutWord(buffer + offsetof(VEV_RPC_HEADER, version), value);
        PutWord(buffer + offsetof(VEV_RPC_HEADER, procedure), procedure);
    }
}

uint16_t WINAPI _PStringPE(const char* text, uint8_t* position, uint16_t mode, uint16_t limit, uint16_t* error)
{
    if (*error)
        return 0;
    const std::string_view kept = Cut(base::OrEmpty(text), limit);
    if (mode == VEV_MARSHAL_WRITE || mode == VEV_MARSHAL_WRITE_AND_FREE) {
        PutWord(position, kept.size());
        std::fill_n(std::ranges::copy(kept, position + 2).out, kept.size() % 2, 0);
    }
    return WireSize(kept);
}

uint16_t WINAPI _PString(const char* text, uint8_t* position, uint16_t mode, uint16_t limit)
{
    uint16_t error = 0;
    return _PStringPE(text, position, mode, limit, &error);
}

uint16_t WINAPI _UStringPE(char* text, const uint8_t* position, uint16_t, uint16_t limit, uint16_t* error)
{
    if (*error)
        return 0;
    const std::string_view sent = CountedString(position);
    base::CopyText({text, limit}, sent);
    return WireSize(sent);
}

uint16_t WINAPI _UString(char* text, const uint8_t* position, uint16_t mode, uint16_t limit)
{
    uint16_t error = 0;
    return _UStringPE(text, position, mode, limit, &error);
}

uint16_t WINAPI _PtrPStringPE(char* text, uint8_t* position, uint16_t mode, uint16_t limit, uint16_t* error)
{
    if (*error)
        return 0;
    const base::MallocPtr<char> freed(mode >= VEV_MARSHAL_WRITE_AND_FREE ? text : nullptr);
    return _PStringPE(text, position, mode, limit, error);
}

uint16_t WINAPI _PtrPString(char* text, uint8_t* position, uint16_t mode, uint16_t limit)
{
    uint16_t error = 0;
    return _PtrPStringPE(text, position, mode, limit, &error);
}

uint16_t WINAPI _PtrUStringPE(char** text, const uint8_t* position, uint16_t mode, uint16_t limit, uint16_t* error)
{
    if (*error)
        return 0;
    const std::string_view sent = CountedString(position);
    const size_t size = Cut(sent, limit).size() + 1;
    if (mode != VEV_MARSHAL_COUNT)
        *text = base::Allocate<char>(size).release();
    if (*text)
        base::CopyText({*text, size}, sent);
    else
        *error = VEV_NO_MEMORY;
    return WireSize(sent);
}

uint16_t WINAPI _PtrUString(char** text, const uint8_t* position, uint16_t mode, uint16_t limit)
{
    uint16_t error = 0;
    return _PtrUStringPE(text, position, mode, limit, &error);
}
