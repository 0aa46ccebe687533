// The redirector's access rights requests, which it passes on to the file service behind the drive.

#include "lab/control/lab.h"
#include "lab/devices/redirector.h"
#include "lab/shared/drives.h"
#include "lab/shared/hex.h"

#include <algorithm>

namespace lab {
namespace {

/// The answer of a drive's file service; nothing when the drive is not mapped or the lab does not answer.
std::optional<Bytes> AskFileService(const char* command, uint32_t drive, std::string_view message = {})
{
    MappedDrive mapped{};
    if (const WorkstationLock lock; Drives::IsLetter(drive))
        mapped = SharedDrives()[drive];
    try {
        return *mapped.service ? std::optional(FromHex(Lab().Command(command, mapped.service, mapped.root, message)))
                               : std::nullopt;
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

NTSTATUS GetLevel(VEV_RDR_REQUEST& request)
{
    const auto level = AskFileService("rights.level", request.level.drive);
    request.level.level = level ? level->at(0) : 0;
    return level ? base::kNtSuccess : kNtNoSuchDevice;
}

NTSTATUS PassMessage(VEV_RDR_REQUEST& request)
{
    auto& rights = request.rights;
    const std::span message(static_cast<const uint8_t*>(rights.request), rights.requestLength);
    const auto reply = AskFileService("rights.message", rights.drive, ToHex(message));
    rights.status = !reply ? ERROR_INVALID_DRIVE : reply->size() > rights.replySize ? ERROR_MORE_DATA : VEV_OK;
    if (rights.status == VEV_OK)
        std::ranges::copy(*reply, static_cast<uint8_t*>(rights.reply));
    return base::kNtSuccess;
}

const RedirectorRequest kLevel(VEV_RDR_DRIVE_LEVEL, GetLevel);
const RedirectorRequest kRights(VEV_RDR_ACCESS_RIGHTS, PassMessage);

} // namespace
} // namespace lab
