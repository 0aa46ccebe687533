// Drive mappings, and the requests that go on to the file redirector.
#include "client/hooks/dos_device/redirector_blocks.h"
#include "client/hooks/dos_device/services.h"
#include "client/hooks/dos_device/version_block.h"
#include "client/redirector/dos_requests.h"
#include "orvex/mappings.h"
#include "platform/base/strings.h"

#include <cstring>

namespace dos {
namespace {

constexpr size_t kBlockSize = 110;

#pragma pack(push, 1)

struct Mapping {
    uint16_t function;
    uint8_t drive;
    uint8_t unused[16];
    char service[VEV_NAME_SIZE];
};

struct MappingWithPath {
    static constexpr size_t kPathSize = 256;

    uint16_t function;
    uint8_t drive;
    uint8_t unused;
    char service[VEV_NAME_SIZE];
    FarPointer path;
};

#pragma pack(pop)

/// A request made from the DOS block at DS:DX.
class Relayed {
public:
    Relayed() : m_block(Bytes(At(getDS(), getDX()), kBlockSize)) { std::memcpy(Copy(), m_block.data(), kBlockSize); }

    VEV_RDR_REQUEST* operator->() { return &m_request; }

    /// What DOS has put into one of the request's pointers.
    FarPointer AddressIn(size_t offset) const
    {
        FarPointer address;
        std::memcpy(&address, &m_block[offset], sizeof address);
        return address;
    }

    /// `offset` is that of a far address in the block.
    void Point(size_t offset, const void* flat)
    {
        std::memcpy(Copy() + offset, &flat, sizeof flat);
        m_pointers.push_back(offset);
    }

    std::span<char> Translate(size_t offset, size_t size)
    {
        const std::span<char> buffer = size ? Bytes(AddressIn(offset), size) : std::span<char>();
        Point(offset, buffer.data());
        return buffer;
    }

    /// DOS gets the start of the answer, with its own function number and addresses.
    Result Send(uint16_t command, size_t answerSize = kBlockSize, uint16_t function = VEV_RDR_COMMAND,
                uint16_t service = VEV_RDR_FILE_SERVICE)
    {
        m_request.TolCmd = command;
        const uint32_t status = redirector::RedirFileRequest(function, service, m_request);
        for (const size_t offset : m_pointers)
            std::memcpy(Copy() + offset, &m_block[offset], sizeof(FarPointer));
        std::memcpy(&m_block[sizeof command], m_request.data, answerSize - sizeof command);
        return ToResult(status);
    }

private:
    char* Copy() { return reinterpret_cast<char*>(&m_request) + offsetof(VEV_RDR_REQUEST, TolCmd); }

    const std::span<char> m_block;
    VEV_RDR_REQUEST m_request{};
    std::vector<size_t> m_pointers;
};

/// Where a member of the request stands in the DOS block.
#define IN_BLOCK(member) (offsetof(VEV_RDR_REQUEST, member) - offsetof(VEV_RDR_REQUEST, TolCmd))

Result SetMapping(uint8_t drive, std::span<const char> service, const std::string& path)
{
    const std::string name(base::TextIn(service.first(VEV_NAME_SIZE - 1)));
    return VevSetDriveMapping(drive, name.c_str(), path.c_str());
}

Result GetMapping(uint8_t drive, std::span<char> service, std::span<char> path)
{
    char name[VEV_NAME_SIZE] = "";
    char root[VEV_DRIVE_ROOT_SIZE] = "";
    const VEV_STATUS status = VevGetDriveMapping(drive, name, root);
    if (status == VEV_OK) {
        base::CopyText(service, name);
        base::CopyText(path, root);
    }
    return ToResult(status);
}

Result AccessVariable(Relayed& request, uint16_t command)
{
    constexpr uint16_t kVersionVariable = 6;
    const uint16_t id = request->variable.id;
    const std::span<char> value = request.Translate(IN_BLOCK(variable.value), request->variable.size);
    if (command == VEV_RDR_GET_VARIABLE && id == kVersionVariable) {
        base::CopyText(value, TheVersionBlock().version);
        return VEV_OK;
    }
    const Result result = request.Send(command);
    if (result == VEV_OK)
        TrimIfMailSetting(id, value);
    return result;
}

/// The block has a drive's number, the address of a path and two words.
Result AskAboutPath(Relayed& request, uint16_t command)
{
    constexpr size_t kPathAddress = 3;
    constexpr size_t kPathSize = 257;
    constexpr size_t kAnswerSize = 11;
    request.Translate(kPathAddress, kPathSize).back() = '\0';
    return request.Send(command, kAnswerSize);
}

Result AccessRights(Relayed& request)
{
    request.Translate(IN_BLOCK(rights.request), request->rights.requestLength);
    request.Translate(IN_BLOCK(rights.reply), request->rights.replySize);
    return request.Send(VEV_RDR_ACCESS_RIGHTS, IN_BLOCK(rights) + sizeof request->rights);
}

Result AccessProtection(Relayed& request)
{
    const std::string name = TextAt(request.AddressIn(IN_BLOCK(protection.name)), VEV_NAME_SIZE);
    request.Point(IN_BLOCK(protection.name), name.c_str());
    return request.Send(VEV_RDR_PROTECTION, IN_BLOCK(protection) + sizeof request->protection);
}

/// The sub-functions whose block the redirector gets as it is, and their commands.
constexpr std::pair<uint16_t, uint16_t> kPlainRequests[] = {{3, 8}, {5, 84}, {6, 6}, {8, 12}, {11, 7}};

enum SubFunction {
    kSetMapping = 1,
    kGetMapping = 2,
    kRememberValue = 9,
    kFirstRefused = 14,
    kSecondRefused = 15,
    kAskAboutPath = 21,
};

/// Old programs still set it; nothing asks for it.
[[maybe_unused]] uint16_t g_remembered;

} // namespace

Result FileServiceCall()
{
    const FarPointer block = At(getDS(), getDX());
    Relayed request;
    auto& mapping = Record<Mapping>(block);
    auto& withPath = Record<MappingWithPath>(block);
    const uint16_t function = request->TolCmd;
    for (const auto& [known, command] : kPlainRequests) {
        if (known == function)
            return request.Send(command);
    }
    switch (function) {
    case kSetMapping:
        return SetMapping(mapping.drive, mapping.service, "");
    case kGetMapping:
        return GetMapping(mapping.drive, mapping.service, {});
    case kRememberValue:
        g_remembered = request->value;
        return VEV_OK;
    case kFirstRefused:
    case kSecondRefused:
        return kUnsupported;
    case VEV_RDR_SET_MAPPING:
        return SetMapping(withPath.drive, withPath.service, TextAt(withPath.path, withPath.kPathSize));
    case VEV_RDR_GET_MAPPING:
        return GetMapping(withPath.drive, withPath.service, Bytes(withPath.path, withPath.kPathSize));
    case VEV_RDR_GET_VARIABLE:
    case VEV_RDR_SET_VARIABLE:
        return AccessVariable(request, function);
    case kAskAboutPath:
        return AskAboutPath(request, function);
    case VEV_RDR_OPEN_FILES:
        std::memset(&Bytes(block, kBlockSize)[IN_BLOCK(openFiles.count)], 0, sizeof(uint16_t));
        return VEV_OK;
    case VEV_RDR_ACCESS_RIGHTS:
        return AccessRights(request);
    case VEV_RDR_PROTECTION:
        return AccessProtection(request);
    default:
        return Unsupported("VUDCall called with cmd = ", function);
    }
}

Result RedirectorServiceCall(uint8_t service)
{
    Relayed request;
    return request.Send(request->TolCmd, kBlockSize, kServiceFunction, service);
}

} // namespace dos
