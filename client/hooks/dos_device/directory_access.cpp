// The workstation's values, and the directory as the redirector serves it to DOS.
#include "client/hooks/dos_device/redirector_blocks.h"
#include "client/hooks/dos_device/services.h"
#include "client/redirector/dos_requests.h"
#include "lib/wire/session_owner.h"
#include "orvex/workstation.h"
#include "platform/base/fixed_string.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <functional>

namespace dos {
namespace {

using Name = base::FixedString<VEV_NAME_SIZE>;

AddressRecord g_address;
/// Of the user for whom it was asked, whose rights its session has.
VEV_NONCE g_credential;
std::atomic<bool> g_hasAddress;

Result Send(DirectoryCommand command, DirectoryData& data)
{
    VEV_RDR_REQUEST request{.TolCmd = static_cast<uint16_t>(command)};
    DirectoryDataOf(request) = data;
    const uint32_t status = redirector::RedirFileRequest(VEV_RDR_COMMAND, kDirectoryService, request);
    data = DirectoryDataOf(request);
    return ToResult(status);
}

Result FetchAddress()
{
    // Both before the answer, which a login or logout may overtake.
    g_hasAddress = true;
    VevGetNonce(&g_credential);
    DirectoryData data{};
    const Result result = Send(DirectoryCommand::GetAddress, data);
    if (result == VEV_OK)
        g_address = data.address;
    // The redirector may have no session yet.
    if (result != VEV_OK || std::ranges::none_of(data.address.session, std::identity()))
        g_hasAddress = false;
    return result;
}

Result NeedAddress()
{
    return g_hasAddress && wire::OwnsSessionOf(g_credential) ? VEV_OK : FetchAddress();
}

Result Ask(DirectoryCommand command, DirectoryData& data)
{
    if (const Result result = NeedAddress())
        return result;
    data.address = g_address;
    return Send(command, data);
}

Name NameAt(uint16_t offset)
{
    return TextAt(At(getDS(), offset), VEV_NAME_SIZE);
}

/// About the name at DS:DX, with a buffer at DS:DI.
Result AskAboutName(DirectoryCommand command, uint16_t bufferSize, uint16_t value = 0)
{
    Name name = NameAt(getDX());
    DirectoryData data{.values = {value, 0},
                       .name = name.data(),
                       .buffer = Bytes(At(getDS(), getDI()), bufferSize).data(),
                       .bufferSize = bufferSize};
    return Ask(command, data);
}

Result GetUser()
{
    VEV_RDR_REQUEST request{.TolCmd = VEV_RDR_GET_VARIABLE};
    request.variable = {VEV_VAR_USER_NAME, VEV_NAME_SIZE, Bytes(At(getDS(), getDX()), VEV_NAME_SIZE).data()};
    return ToResult(redirector::RedirFileRequest(VEV_RDR_COMMAND, VEV_RDR_FILE_SERVICE, request));
}

Result Compare()
{
    struct [[gnu::packed]] Descriptor {
        uint16_t value;
        uint16_t name;
        uint16_t secondName;
    };
    const auto& descriptor = Record<Descriptor>(At(getDS(), getDX()));
    Name name = NameAt(descriptor.name);
    Name secondName = NameAt(descriptor.secondName);
    DirectoryData data{.values = {descriptor.value}, .name = name.data(), .secondName = secondName.data()};
    return Ask(DirectoryCommand::Compare, data);
}

Result List()
{
    constexpr uint16_t kBufferSize = 960;
    struct [[gnu::packed]] Descriptor {
        uint16_t cursor;
        uint16_t name;
        uint16_t values[2];
        uint16_t credential;
        uint16_t buffer;
        uint16_t count;
        uint32_t position;
        uint16_t flags;
    };
    auto& descriptor = Record<Descriptor>(At(getDS(), getDX()));
    Name name = NameAt(descriptor.name);
    DirectoryData data{.values = {descriptor.values[0], descriptor.values[1]},
                       .name = name.data(),
                       .buffer = Bytes(At(getDS(), descriptor.buffer), kBufferSize).data(),
                       .bufferSize = kBufferSize,
                       .credential =
                           descriptor.credential ? &Record<VEV_NONCE>(At(getDS(), descriptor.credential)) : nullptr,
                       .cursor = descriptor.cursor,
                       .count = descriptor.count,
                       .position = descriptor.position,
                       .flags = descriptor.flags};
    const Result result = Ask(DirectoryCommand::List, data);
    descriptor.cursor = data.cursor;
    descriptor.count = data.count;
    descriptor.position = data.position;
    descriptor.flags = data.flags;
    return result;
}

} // namespace

void ForgetDirectoryAddress()
{
    g_hasAddress = false;
}

Result ReadVariable(uint16_t id, std::span<char> buffer)
{
    VEV_RDR_REQUEST request{};
    request.variable = {id, static_cast<uint16_t>(buffer.size()), buffer.data()};
    return ToResult(redirector::RedirFileRequest(kVariableFunction, 0, request));
}

void TrimIfMailSetting(uint16_t id, std::span<char> value)
{
    constexpr size_t kSignAndTwoMore = 3;
    const std::string_view text = base::TextIn(value);
    if (const size_t sign = text.find('='); id == VEV_VAR_MAIL_SETTING && sign != text.npos)
        base::CopyText(value, std::string(text.substr(std::min(sign + kSignAndTwoMore, text.size()))));
}

Result WorkstationValueCall()
{
    constexpr size_t kValueSize = 128;
    const uint16_t item = getBX();
    const FarPointer target = At(getES(), getDI());
    if (item != VEV_VAR_DIRECTORY_PORT && item != VEV_VAR_DIRECTORY_SESSION) {
        const std::span<char> value = Bytes(target, kValueSize);
        const Result result = ReadVariable(item, value);
        if (result == VEV_OK)
            TrimIfMailSetting(item, value);
        return result;
    }
    if (const Result result = NeedAddress())
        return result;
    const auto part = item == VEV_VAR_DIRECTORY_PORT ? std::span<uint8_t>(g_address.port.bytes) : g_address.session;
    std::memcpy(Bytes(target, part.size()).data(), part.data(), part.size());
    return VEV_OK;
}

Result DirectoryCall()
{
    constexpr uint16_t kRecordSize = 87;
    switch (const uint16_t function = getBX()) {
    case 0:
        return FetchAddress();
    case 1:
        return AskAboutName(DirectoryCommand::LookUp, sizeof(VEV_PORT), 1);
    case 2:
        return AskAboutName(DirectoryCommand::LookUp, kRecordSize);
    case 4:
        return AskAboutName(DirectoryCommand::ReadRecord, kRecordSize);
    case 5:
        return GetUser();
    case 7:
        return Compare();
    case 8:
        return List();
    default:
        // The resident programs try some that are unknown here, and must find that they succeeded.
        Unsupported("DVACCESS called with cmd = ", function);
        return VEV_OK;
    }
}

} // namespace dos
