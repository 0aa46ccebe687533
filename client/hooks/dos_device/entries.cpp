// The entries that the resident DOS programs call through the emulator.
#include "client/hooks/dos_device/services.h"
#include "client/hooks/dos_device/sockets/relay.h"
#include "client/hooks/dos_device/version_block.h"
#include "client/redirector/dos_requests.h"
#include "orvex/convert.h"
#include "orvex/print_backend.h"
#include "platform/base/guarded.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstring>

namespace dos {
namespace {

FarPointer Argument()
{
    return At(getDS(), getDX());
}

Result MessageCall()
{
    constexpr size_t kLongestMessage = 80;
    const uint16_t kind = getBX();
    if (kind == 1 || kind == 2)
        Tell(TextAt(Argument(), kLongestMessage + 1));
    return kind >= 1 && kind <= 3 ? VEV_OK : Unsupported("TPCall called with type= ", kind);
}

Result ServiceCall(uint8_t group)
{
    constexpr uint8_t kLastGroup = 17;
    constexpr Result kGroupNotServed = 1;
    constexpr Result kNoSuchGroup = 2;
    // clang-format off
    switch (group) {
    case kSocketGroup:
    case kShortSocketGroup: return SocketCall(group);
    case 4:                 return FileServiceCall();
    case 5:                 return PrinterCall();
    case 6:                 return WorkstationValueCall();
    case 7:                 return DirectoryCall();
    case 8:                 return MessageCall();
    default:                return group <= kLastGroup ? kGroupNotServed : kNoSuchGroup;
    }
    // clang-format on
}

Result WriteRedirectorValue(uint32_t value)
{
    VEV_RDR_REQUEST request{};
    request.value = value;
    return ToResult(redirector::RedirFileRequest(VEV_RDR_WRITE_VALUE, 0, request));
}

Result CopyVersionBlock()
{
    const std::span<char> target = Bytes(At(getES(), getDI()), getCX());
    const std::string_view block(reinterpret_cast<const char*>(&TheVersionBlock()), sizeof(VersionBlock));
    std::ranges::fill(target, 0);
    block.copy(target.data(), target.size(), std::min<size_t>(getSI(), block.size()));
    return VEV_OK;
}

Result MainCall()
{
    constexpr uint16_t kPresenceMark = 32272;
    const uint8_t detail = LOBYTE(getGS());
    switch (const uint8_t function = HIBYTE(getGS())) {
    case 0:
        return ServiceCall(detail);
    case 1:
        return RedirectorServiceCall(detail);
    case 2:
        Record<uint16_t>(Argument()) = kPresenceMark;
        return VEV_OK;
    case 4:
        return WriteRedirectorValue(Record<uint16_t>(Argument()));
    case 5:
        return CopyVersionBlock();
    case 7:
        Record<uint32_t>(Argument()) = VevGetClientVersionNumber();
        return VEV_OK;
    case 8:
        return WriteRedirectorValue(Record<uint32_t>(Argument()));
    default:
        return Unsupported("ORXVTolInt called with function = ", function);
    }
}

Result TellInterrupt()
{
    const auto number = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\VDD").ReadDword("TolvInterrupt");
    if (!number)
        return 1;
    NoteInterrupt(*number);
    setBX(LOBYTE(*number));
    return 0;
}

Result OemCodePage()
{
    static const Result page =
        base::ParseUnsigned(
            base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SYSTEM\\CurrentControlSet\\Control\\Nls\\CodePage")
                .ReadString("OEMCP")
                .value_or(""))
            .value_or(0);
    return page;
}

/// 0 for a drive that is not the network's, else the generation of its file service.
Result TellDriveLevel()
{
    constexpr uint8_t kLastOlderLevel = 55;
    const char letter = getCX() <= 'z' ? base::ToUpper(static_cast<char>(getCX())) : '\0';
    if (letter < 'A' || letter > 'Z')
        return 0;
    VEV_RDR_REQUEST request{.TolCmd = VEV_RDR_DRIVE_LEVEL};
    request.level.drive = letter - 'A' + 1;
    if (redirector::RedirFileRequest(VEV_RDR_COMMAND, VEV_RDR_FILE_SERVICE, request) != VEV_OK)
        return 0;
    const uint8_t level = LOBYTE(request.level.level);
    setBX(level);
    return level <= kLastOlderLevel ? 1 : 2;
}

Result TellAboutMachine()
{
    switch (getBX()) {
    case 0:
        return OemCodePage();
    case 2:
        return TellDriveLevel();
    case 6:
        setBX(2);
        return 0;
    default:
        return 2;
    }
}

/// A bad address makes a request one that is not supported.
Result Answer(Result (*call)()) noexcept
{
    const Result result = base::Guarded(kUnsupported, call);
    setAX(result);
    return result;
}

} // namespace
} // namespace dos

using namespace dos;

extern "C" void WINAPI ORXVDDRegisterInit()
{
    base::Guarded([] { SetNotificationAddress(At(getDS(), getAX())); });
    setCF(false);
}

extern "C" void WINAPI ORXVDDDispatch()
{
    setCF(false);
}

extern "C" void WINAPI ORXVTolInt()
{
    Answer(MainCall);
    setCF(false);
}

extern "C" void WINAPI ORXVInt17()
{
    constexpr uint16_t kEndJob = 9;
    if (getCX() != kEndJob)
        return;
    PsbSetCounter(getDX(), 0);
    setAX(0);
    setCF(false);
}

extern "C" void WINAPI ORXVInt21()
{
    constexpr uint16_t kFirstFunction = 0x5F02;
    constexpr Result (*kFunctions[])() = {GetRedirection, Redirect, CancelRedirection};
    if (const size_t index = getDX() - kFirstFunction; index < std::size(kFunctions))
        setCF(Answer(kFunctions[index]) != VEV_OK);
}

extern "C" void WINAPI ORXVInt2F()
{
    constexpr uint16_t kInstallationCheck = 0xD701;
    constexpr uint16_t kMachineQuery = 0xD720;
    if (getDX() == kInstallationCheck)
        Answer([] { return getBX() == 0 ? TellInterrupt() : Result{0}; });
    else if (getDX() == kMachineQuery)
        Answer(TellAboutMachine);
}
