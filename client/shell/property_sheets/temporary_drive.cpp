#include "client/shell/property_sheets/temporary_drive.h"

#include "orvex/mappings.h"

#include <windows.h>

namespace shell {
namespace {

constexpr uint32_t kDriveD = 4;
constexpr uint32_t kDriveY = 25;

std::string NameOf(uint32_t drive)
{
    return {static_cast<char>('A' + drive - 1), ':'};
}

/// The toolkit would replace a mapping of the user's own without a word.
bool IsInUse(uint32_t drive)
{
    char target[MAX_PATH] = "";
    return GetLogicalDrives() >> (drive - 1) & 1 || QueryDosDeviceA(NameOf(drive).c_str(), target, sizeof target) ||
           (VevGetDriveMapping(drive, target, nullptr) == VEV_OK && *target);
}

} // namespace

TemporaryDrive::TemporaryDrive(const std::string& service) : m_status(VEV_DRIVE_IN_USE)
{
    // An empty name would be taken as the order to remove a mapping.
    if (service.empty())
        m_status = VEV_BAD_ARGUMENT;
    for (uint32_t drive = kDriveY; drive >= kDriveD && m_status == VEV_DRIVE_IN_USE; --drive) {
        if (!IsInUse(drive)) {
            m_drive = drive;
            m_status = VevSetDriveMapping(drive, service.c_str(), "");
        }
    }
}

TemporaryDrive::~TemporaryDrive()
{
    if (m_status == VEV_OK)
        VevDeleteDriveMapping(m_drive, /*force*/ TRUE);
}

std::string TemporaryDrive::PathOf(const std::string& pathInService) const
{
    return NameOf(m_drive) + '\\' + pathInService;
}

} // namespace shell
