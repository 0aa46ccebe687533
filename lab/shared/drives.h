// What the file redirector remembers of the workstation's mappings.
#pragma once

#include "lab/shared/workstation.h"
#include "orvex/mappings.h"
#include "platform/base/files.h"
#include "platform/base/strings.h"

#include <array>

namespace lab {

/// The service that every server has for drive Z:.
constexpr std::string_view kSystemFiles = "Orvex Files";

/// What the redirector passes to a drive's file service is noted like a call, and faults concern it. The request's
/// number, such as VEV_RDR_ACCESS_RIGHTS, is the procedure.
constexpr uint16_t kRedirectorInterface = UINT16_MAX - 1;

/// The full name of a mapped service: drive Z: is the first server's.
inline std::string VolumeService(std::string_view service)
{
    return std::string(service) + (base::EqualsNoCase(service, kSystemFiles) ? "@S1@Servers" : "");
}

/// Where the lab keeps a file service's file. The host's file names know case, and the lab's must not.
inline std::string VolumePath(std::string_view service, std::string_view path)
{
    return base::ToLower(base::JoinPath("C:\\volumes\\" + VolumeService(service), path));
}

struct MappedDrive {
    char service[VEV_NAME_SIZE]; ///< empty when the drive is not mapped
    char root[VEV_DRIVE_ROOT_SIZE];
    bool isProtected;
    /// As a test has set it: the lab does not see files being opened.
    uint16_t openFiles;
};

struct Drives {
    std::array<MappedDrive, VEV_DRIVE_Z> letters;
    uint16_t openFilesWithoutLetter;
    std::array<bool, 3> protectedPrinters;

    static bool IsLetter(uint32_t drive) { return drive >= 1 && drive <= VEV_DRIVE_Z; }
    MappedDrive& operator[](uint32_t drive) { return letters.at(drive - 1); }
    uint16_t& OpenFiles(uint32_t drive)
    {
        return drive == VEV_DRIVE_WITHOUT_LETTER ? openFilesWithoutLetter : (*this)[drive].openFiles;
    }
};

inline Drives& SharedDrives()
{
    return SharedBlock<Drives>("drives");
}

} // namespace lab
