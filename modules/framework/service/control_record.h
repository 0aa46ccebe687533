// The control record, in which a directory-assistance satellite finds the sources of its downloads. It is stored as
// these bytes, in the workstation's byte order. Fields without a telling name belong to the service.
#pragma once

#include "lib/wire/status.h"

#include <cstdint>

namespace modules {

/// What is stored is no control record, or has more entries than its server allows.
constexpr Status kBadControlRecord = 115;
constexpr Status kControlRecordFull = 116;

struct ControlHeader {
    static constexpr uint32_t kMagic = 0x12345678;
    static constexpr uint32_t kVersion = 12;

    uint32_t magic = 0;
    uint32_t version = 0;
    uint8_t reserved1[8] = {};
    uint32_t entryCount = 0;
    uint8_t reserved2[44] = {};
};
static_assert(sizeof(ControlHeader) == 64);

enum class InfoKind : uint32_t {
    DirectoryNames = 0,
    InclusionNames = 1,
};

enum class InfoOperation {
    Add = 1,
    Remove = 2,
};

struct InfoEntry {
    static constexpr uint32_t kInUse = 0x4000;
    /// Such an entry stays in the record, and counts towards its limit.
    static constexpr uint32_t kRemoved = 0x8000;
    static constexpr uint32_t kOtherServer = 0x80000000;

    static constexpr uint32_t kAllClasses = 63;
    static constexpr uint32_t kUsersOnly = 1;

    char name[128] = {};
    int32_t reserved1 = -1;
    /// 0 for the service's own server.
    int32_t remote = -1;
    InfoKind kind = InfoKind::DirectoryNames;
    uint32_t classes = kAllClasses;
    uint32_t reserved2 = 0;
    uint32_t flags = kInUse | kOtherServer;
    int32_t reserved3[4] = {5, 3, 0, -1};
    uint8_t reserved4[24] = {};
};
static_assert(sizeof(InfoEntry) == 192);

} // namespace modules
