// What the file redirector remembers of the workstation's mappings.
#pragma once

#include "lab/shared/workstation.h"
#include "orvex/mappings.h"

#include <array>

namespace lab {

struct MappedDrive {
    char service[VEV_NAME_SIZE]; ///< empty when the drive is not mapped
    char root[VEV_DRIVE_ROOT_SIZE];
    bool isProtected;
    /// As a test has set it: the lab does not see files being opened.
    uint16_t openFiles;
};

struct Drives {
    /// Stands for the files that were opened by their network path.
    static constexpr uint32_t kWithoutLetter = 255;

    std::array<MappedDrive, VEV_DRIVE_Z> letters;
    uint16_t openFilesWithoutLetter;
    std::array<bool, 3> protectedPrinters;

    static bool IsLetter(uint32_t drive) { return drive >= 1 && drive <= VEV_DRIVE_Z; }
    MappedDrive& operator[](uint32_t drive) { return letters.at(drive - 1); }
    uint16_t& OpenFiles(uint32_t drive)
    {
        return drive == kWithoutLetter ? openFilesWithoutLetter : (*this)[drive].openFiles;
    }
};

inline Drives& SharedDrives()
{
    return SharedBlock<Drives>("drives");
}

} // namespace lab
