/*
 * Finds the drives with open files and asks the redirector for the names of those files.
 * FindBusyDrives goes through the lettered drives first and adds the one without a letter last.
 * ListOpenFiles takes a drive number from that result and unpacks the redirector's buffer into
 * strings.
 */
#include "client/programs/logout/open_files.h"

#include "client/redirector/requests.h"
#include "orvex/mappings.h"
#include "platform/base/memory.h"
#include "platform/base/strings.h"

#include <windows.h>

namespace logout {
namespace {

constexpr size_t kNamesSize = 32768;

std::optional<BusyDrive> Describe(uint16_t drive)
{
    char service[VEV_NAME_SIZE] = "";
    char root[VEV_DRIVE_ROOT_SIZE] = "";
    if (VevGetDriveMapping(drive, service, root) != VEV_OK || !*service)
        return std::nullopt;
    // Without its outer backslashes a bare root becomes empty, which marks the whole service;
    // otherwise one leading backslash is put back.
    const std::string_view folders = base::Trim(CharLowerA(root), "\\");
    // Drive 3 gives 'A' + 3 - 1, so the label is "C:".
    return BusyDrive{drive, base::Format("%c:", 'A' + drive - 1), service,
                     folders.empty() ? "" : '\\' + std::string(folders)};
}

} // namespace

std::vector<BusyDrive> FindBusyDrives()
{
    std::vector<BusyDrive> drives;
    for (uint16_t drive = 1; drive <= VEV_DRIVE_Z; ++drive) {
        if (const auto busy = VevGetOpenFileCount(drive) ? Describe(drive) : std::nullopt)
            drives.push_back(*busy);
    }
    if (VevGetOpenFileCount(VEV_DRIVE_WITHOUT_LETTER))
        drives.push_back({VEV_DRIVE_WITHOUT_LETTER, "\\\\", "Tolmar ORVEX Network"});
    return drives;
}

std::optional<std::vector<std::string>> ListOpenFiles(uint16_t drive)
{
    const auto buffer = base::Allocate<char>(kNamesSize);
    if (!buffer)
        return std::nullopt;
    VEV_RDR_REQUEST request{.TolCmd = VEV_RDR_OPEN_FILE_NAMES};
    request.openFileNames = {.names = buffer.get(), .size = kNamesSize, .drive = drive};
    const uint32_t status = redirector::RedirRequest(VEV_RDR_COMMAND, VEV_RDR_FILE_SERVICE, request);
    // Closed before the status is looked at, so that the failing path closes it too.
    redirector::RedirCloseDevice();
    if (status)
        return std::nullopt;

    std::vector<std::string> names;
    // The names lie end to end, each closed by a null, and an empty name ends the list. For "AB",
    // "C" the offsets are 0, 3 and 5, where the null stops the loop. The size check ends it when
    // the buffer is full.
    for (size_t offset = 0; offset < kNamesSize && buffer.get()[offset]; offset += names.back().size() + 1)
        names.emplace_back(base::TextIn({buffer.get() + offset, kNamesSize - offset}));
    return names;
}

} // namespace logout
