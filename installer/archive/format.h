// The layout of a multi-file archive. Every volume starts with a file header; then come the entries, each a header
// and its stored data. The data of an entry may run on behind the file header of the next volume.
#pragma once

#include <array>
#include <bit>
#include <cstdint>

namespace installer {

static_assert(std::endian::native == std::endian::little, "the headers are read as they lie in the file");

using Magic = std::array<char, 4>;
constexpr Magic kFileMagic{'m', 'f', 'l', 'h'};
constexpr Magic kEntryMagic{'m', 'f', 'e', 'n'};

constexpr uint32_t kMethodStored = 2;
constexpr uint32_t kMethodDeflated = 4;

/// In place of a destination's index: the file is not installed.
constexpr int16_t kNoDestination = -1;

#pragma pack(push, 1)

struct FileHeader {
    Magic magic = kFileMagic;
    uint32_t reserved = 0;
};
static_assert(sizeof(FileHeader) == 8);

struct EntryHeader {
    Magic magic = kEntryMagic;
    uint16_t version = 1;
    uint16_t headerSize = sizeof(EntryHeader);
    /// Seconds since 1970, UTC.
    uint32_t modifyTime = 0;
    uint32_t reserved1 = 0;
    char name[260] = {};
    uint32_t fileSize = 0;
    uint32_t storedSize = 0;
    /// Of the unpacked bytes; 0 is not checked.
    uint32_t checksum = 0;
    uint32_t reserved2 = 0;
    uint32_t method = kMethodStored;
    uint32_t methodParameter = 0;
    int16_t destination = 0;
    uint16_t attributes = 0;
    /// The stored data goes on in the next volume.
    uint16_t continued = 0;
    uint8_t reserved3[40] = {};
};
static_assert(sizeof(EntryHeader) == 346);

#pragma pack(pop)

} // namespace installer
