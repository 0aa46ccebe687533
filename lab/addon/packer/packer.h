// Makes the diskettes from which the add-on installer installs. Free of windows.h: the build runs it on the host.
#pragma once

#include "installer/archive/format.h"

#include <string>
#include <vector>

namespace lab {

struct PackedFile {
    std::string name;
    std::string content;
    int16_t destination = 0;
    uint32_t method = installer::kMethodStored;
    /// Over how many volumes its data is spread. Volumes end nowhere else, since the end of a volume between two
    /// members reads as the end of the archive.
    int volumes = 1;
    /// Seconds since 1970.
    uint32_t modifyTime = 1'000'000'000;
    uint16_t attributes = 0x20;
};

/// The contents of the archive's volumes.
std::vector<std::string> PackArchive(const std::vector<PackedFile>& members);

/// The first volume's name; the later ones count up.
constexpr char kArchiveName[] = "trevvo.001";

/// Writes DISK01, DISK02 and so on below a folder. The first holds the plain files, the start of the archive and
/// install.ini, which is `profile` and a section for its group "Program" that lists them.
void WriteDiskettes(const std::string& folder, const std::string& profile, const std::vector<PackedFile>& plainFiles,
                    const std::vector<PackedFile>& members);

} // namespace lab
