// DOS's own list of redirected drives and printer ports.
#include "client/hooks/dos_device/redirector_blocks.h"
#include "client/hooks/dos_device/services.h"
#include "client/redirector/dos_requests.h"
#include "orvex/convert.h"
#include "orvex/mappings.h"
#include "orvex/print_backend.h"
#include "platform/base/strings.h"

#include <optional>

namespace dos {
namespace {

constexpr size_t kLocalNameSize = 16;
/// The network name, a terminator and the path.
constexpr size_t kTargetSize = 128;

constexpr uint16_t kPrinter = 3;
constexpr uint16_t kDrive = 4;

FarPointer LocalName()
{
    return At(getDS(), getSI());
}

FarPointer Target()
{
    return At(getES(), getDI());
}

std::optional<uint32_t> DriveNamed(const std::string& name)
{
    const uint32_t drive = base::ToUpper(name[0]) - 'A' + 1;
    return name.size() == 2 && name[1] == ':' && drive >= 1 && drive <= VEV_DRIVE_Z ? std::optional(drive)
                                                                                    : std::nullopt;
}

Result Answer(uint16_t type, const std::string& local, std::string_view name, std::string_view path)
{
    const std::span<char> target = Bytes(Target(), kTargetSize);
    base::CopyText(Bytes(LocalName(), local.size() + 1), local);
    base::CopyText(target, name);
    base::CopyText(target.subspan(name.size() + 1), path);
    setBX(type);
    return VEV_OK;
}

/// Empty when the redirector cannot be asked.
std::vector<uint32_t> MappedDrives()
{
    VEV_RDR_REQUEST request{.TolCmd = kGetMappedDrives};
    std::vector<uint32_t> drives;
    if (redirector::RedirFileRequest(VEV_RDR_COMMAND, VEV_RDR_FILE_SERVICE, request) == VEV_OK) {
        for (uint32_t drive = 1; drive <= VEV_DRIVE_Z; ++drive) {
            if (request.value & 1u << (drive - 1))
                drives.push_back(drive);
        }
    }
    return drives;
}

} // namespace

Result GetRedirection()
{
    const std::vector<uint32_t> drives = MappedDrives();
    const size_t wanted = getBX();
    char name[VEV_NAME_SIZE] = "";
    if (wanted < drives.size()) {
        char root[VEV_DRIVE_ROOT_SIZE] = "";
        if (const VEV_STATUS status = VevGetDriveMapping(drives[wanted], name, root))
            return status;
        return Answer(kDrive, base::Format("%c:", 'A' + drives[wanted] - 1), name, root);
    }
    size_t entry = drives.size();
    for (int port = 0; port < VEV_PSB_DOS_PORTS; ++port) {
        const std::string local = base::Format("LPT%c:", '1' + port);
        if (VevGetPrinterMapping(local.c_str(), name) == VEV_OK && entry++ == wanted) {
            VevConvLatin1ToPcm(name);
            return Answer(kPrinter, local, name, "");
        }
    }
    return ERROR_NO_MORE_FILES;
}

Result Redirect()
{
    const std::string local = TextAt(LocalName(), kLocalNameSize);
    std::string name = TextAt(Target(), kTargetSize);
    if (name.size() >= VEV_NAME_SIZE)
        return VEV_NAME_TOO_LONG;
    const auto drive = DriveNamed(local);
    if (!drive) {
        VevConvPcmToLatin1(name.data());
        return VevSetPrinterMapping(local.c_str(), name.c_str());
    }
    const size_t taken = name.size() + 1;
    const std::string path = TextAt(At(getES(), getDI() + taken), kTargetSize - taken);
    return VevSetDriveMapping(*drive, name.c_str(), path.c_str());
}

Result CancelRedirection()
{
    const std::string local = TextAt(LocalName(), kLocalNameSize);
    const auto drive = DriveNamed(local);
    return drive ? VevDeleteDriveMapping(*drive, FALSE) : VevDeletePrinterMapping(local.c_str());
}

} // namespace dos
