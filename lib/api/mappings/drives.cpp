// Drive mappings. The redirector keeps them; Windows' drive letters change only after it has agreed.

#include "lib/api/mappings/mappings.h"
#include "lib/api/mappings/protection.h"
#include "lib/api/transport/redirector.h"
#include "orvex/mappings.h"
#include "platform/base/fixed_string.h"

#include <windows.h>

namespace api {
namespace {

using DevicePath = base::FixedString<MAX_PATH>;

bool IsDrive(uint32_t drive)
{
    return drive >= 1 && drive <= VEV_DRIVE_Z;
}

/// The DOS device of a drive.
class DriveLetter {
public:
    explicit DriveLetter(uint32_t drive) : m_name{static_cast<char>('A' + drive - 1), ':'} {}

    const char* Name() const { return m_name; }

    bool IsRedirected() const { return PointsIntoRedirector(Target()); }

    bool IsForeign() const
    {
        const DevicePath target = Target();
        return !target.empty() && !PointsIntoRedirector(target);
    }

    bool Bind(const DevicePath& device) const
    {
        // Windows stacks definitions, and an older one would come back when this one is removed.
        Unbind();
        return DefineDosDeviceA(DDD_RAW_TARGET_PATH, m_name, device.c_str());
    }

    /// Leaves a letter alone that is not the redirector's.
    void Unbind() const
    {
        if (const DevicePath target = Target(); PointsIntoRedirector(target))
            DefineDosDeviceA(DDD_RAW_TARGET_PATH | DDD_REMOVE_DEFINITION | DDD_EXACT_MATCH_ON_REMOVE, m_name,
                             target.c_str());
    }

private:
    static bool PointsIntoRedirector(std::string_view target)
    {
        return base::StartsWithNoCase(target, VEV_FILE_REDIRECTOR "\\");
    }

    DevicePath Target() const
    {
        DevicePath target;
        return QueryDosDeviceA(m_name, target.data(), DevicePath::kSize) ? target : DevicePath();
    }

    char m_name[3];
};

/// 0 when there is none.
uint32_t HighestFreeDrive()
{
    const DWORD inUse = GetLogicalDrives();
    uint32_t drive = VEV_DRIVE_Z;
    while (drive > 0 && inUse >> (drive - 1) & 1)
        --drive;
    return drive;
}

/// Without a path, it asks for the mapping's removal.
VEV_RDR_REQUEST MappingRequest(uint32_t drive, uint8_t force, uint16_t kind)
{
    VEV_RDR_REQUEST request{.TolCmd = VEV_RDR_SET_MAPPING};
    request.mapping.drive = static_cast<uint8_t>(drive);
    request.mapping.flag = force;
    request.mapping.kind = kind;
    return request;
}

Status MapDrive(uint32_t drive, const char* service, const char* root, uint8_t force, uint16_t kind)
{
    const DriveLetter letter(drive);
    if (letter.IsForeign())
        return VEV_DRIVE_IN_USE;
    VEV_RDR_REQUEST request = MappingRequest(drive, force, kind);
    if (!base::CopyText(request.mapping.path, service))
        return VEV_NAME_TOO_LONG;
    base::FixedString<VEV_DRIVE_ROOT_SIZE> rootCopy;
    if (!base::CopyText(rootCopy.Buffer(), base::OrEmpty(root)))
        return VEV_NAME_TOO_LONG;
    request.mapping.root = rootCopy.data();
    if (const Status status = CallRedirector(request))
        return status;
    if (request.mapping.status)
        return request.mapping.status;
    if (letter.Bind(base::TextIn(request.mapping.device)))
        return VEV_OK;
    VEV_RDR_REQUEST undo = MappingRequest(drive, force, kind);
    CallRedirector(undo);
    return VEV_DRIVE_IN_USE;
}

/// Returns the device's status; `answer` is the redirector's.
Status UnmapDrive(uint32_t drive, uint8_t force, uint16_t kind, Status& answer)
{
    VEV_RDR_REQUEST request = MappingRequest(drive, force, kind);
    if (const Status status = CallRedirector(request))
        return status;
    answer = request.mapping.status;
    if (answer != VEV_DRIVE_HAS_OPEN_FILES)
        DriveLetter(drive).Unbind();
    return VEV_OK;
}

} // namespace

void DropAllDrives()
{
    for (uint32_t drive = 1; drive <= VEV_DRIVE_Z; ++drive) {
        VevSetDriveMappingProtection(drive, false);
        if (VevDeleteDriveMapping(drive, false) == VEV_DRIVE_HAS_OPEN_FILES)
            VevDeleteDriveMapping(drive, true);
        DriveLetter(drive).Unbind();
    }
}

} // namespace api

using namespace api;

VEV_STATUS WINAPI VevSetDriveMappingEx(uint32_t* drive, const char* service, const char* root, uint32_t force,
                                       uint16_t kind)
{
    const bool removes = base::OrEmpty(service).empty();
    if (drive && *drive == 0 && !removes) {
        *drive = HighestFreeDrive();
        if (*drive == 0)
            return VEV_DRIVE_IN_USE;
    }
    if (!drive || !IsDrive(*drive))
        return VEV_BAD_ARGUMENT;
    if (!removes)
        return MapDrive(*drive, service, root, static_cast<uint8_t>(force), kind);

    const bool wasRedirected = DriveLetter(*drive).IsRedirected();
    Status answer = VEV_OK;
    if (const Status status = UnmapDrive(*drive, static_cast<uint8_t>(force), kind, answer))
        return status;
    return wasRedirected ? answer : VEV_OK;
}

VEV_STATUS WINAPI VevSetDriveMapping(uint32_t drive, const char* service, const char* root)
{
    return VevSetDriveMappingEx(&drive, service, root, true, VEV_MAPPING_USUAL);
}

VEV_STATUS WINAPI VevDeleteDriveMapping(uint32_t drive, uint32_t force)
{
    if (!IsDrive(drive))
        return VEV_BAD_ARGUMENT;
    Status answer = VEV_OK;
    const Status status = UnmapDrive(drive, force != 0, VEV_MAPPING_USUAL, answer);
    return status ? status : answer;
}

VEV_STATUS WINAPI VevGetDriveMapping(uint32_t drive, char* service, char* root)
{
    if (!IsDrive(drive))
        return VEV_BAD_ARGUMENT;
    base::FixedString<VEV_DRIVE_ROOT_SIZE> rootCopy;
    VEV_RDR_REQUEST request{.TolCmd = VEV_RDR_GET_MAPPING};
    request.mapping.drive = static_cast<uint8_t>(drive);
    request.mapping.root = rootCopy.data();
    if (const Status status = CallRedirector(request))
        return status;
    if (service)
        base::CopyText({service, VEV_NAME_SIZE}, base::TextIn(request.mapping.path));
    if (root)
        base::CopyText({root, VEV_DRIVE_ROOT_SIZE}, rootCopy);
    return VEV_OK;
}

uint32_t WINAPI VevGetOpenFileCount(uint32_t drive)
{
    VEV_RDR_REQUEST request{.TolCmd = VEV_RDR_OPEN_FILES};
    request.openFiles.drive = static_cast<uint8_t>(drive);
    return CallRedirector(request) == VEV_OK ? request.openFiles.count : 0;
}

VEV_STATUS WINAPI VevGetDriveMappingProtection(uint32_t drive, uint32_t* isProtected)
{
    return IsDrive(drive) ? ReadProtection(MappingKind::Drive, DriveLetter(drive).Name(), isProtected)
                          : VEV_BAD_ARGUMENT;
}

VEV_STATUS WINAPI VevSetDriveMappingProtection(uint32_t drive, uint32_t protect)
{
    return IsDrive(drive) ? SetProtection(MappingKind::Drive, DriveLetter(drive).Name(), protect) : VEV_BAD_ARGUMENT;
}
