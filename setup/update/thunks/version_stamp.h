// The file version in a program's version resource. The files come from a server: no offset in them is trusted.
#pragma once

#include <windows.h>

#include <compare>
#include <cstdint>
#include <span>
#include <string>

namespace update {

enum class StampStatus {
    Ok = 0,
    NotMapped = 2,
    NoView = 3,
    ObjectFile = 4,
    NotExecutable = 5,
    NoHeader = 6,
    NoResources = 7,
    NoVersion = 8,
    NotWritten = 9,
};

/// Four numbers of 16 bits, the most significant first.
struct FileVersion {
    uint32_t high;
    uint32_t low;

    auto operator<=>(const FileVersion&) const = default;
};

/// 70650 is 7.6.5.0.
FileVersion RevisionToFileVersion(uint32_t revision);

/// Gives the offset of the fixed version block, which then lies wholly within the file.
StampStatus FindVersionResource(std::span<const uint8_t> file, size_t& offset);

StampStatus ReadFixedVersionInfo(const std::string& path, VS_FIXEDFILEINFO& block);
StampStatus WriteFixedVersionInfo(const std::string& path, const VS_FIXEDFILEINFO& block);
StampStatus SetFileVersionStamp(const std::string& path, FileVersion& former, FileVersion wanted);

} // namespace update
