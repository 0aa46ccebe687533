// The files that keep a user from logging out, as the file redirector knows them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace logout {

/// A drive with open files.
struct BusyDrive {
    /// From 1 for A:, or VEV_DRIVE_WITHOUT_LETTER.
    uint16_t number;
    std::string label;
    std::string service;
    /// Empty when the drive is the whole service.
    std::string path;
};

/// In the order of their labels. A drive whose mapping cannot be read is left out.
std::vector<BusyDrive> FindBusyDrives();

/// Nothing when the redirector does not tell.
std::optional<std::vector<std::string>> ListOpenFiles(uint16_t drive);

} // namespace logout
