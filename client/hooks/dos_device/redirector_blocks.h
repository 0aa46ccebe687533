// The requests that only DOS programs make of the file redirector. A DOS block of 110 bytes becomes a VEV_RDR_REQUEST
// from its TolCmd onward, with flat addresses in the place of far ones.
#pragma once

#include "orvex/devices.h"

namespace dos {

// VEV_RDR_REQUEST::function
constexpr uint16_t kServiceFunction = 1;  ///< a DOS block as it is
constexpr uint16_t kVariableFunction = 6; ///< reads VEV_RDR_REQUEST::variable

/// A command of the file service: `value` gets a bit for each mapped drive, the lowest for A:.
constexpr uint16_t kGetMappedDrives = 3;

constexpr uint16_t kDirectoryService = 7;

enum class DirectoryCommand : uint16_t {
    GetAddress = 0,
    ReadRecord = 4,
    Compare = 7,
    List = 8,
    LookUp = 10,
};

#pragma pack(push, 1)

/// How the workstation reaches the directory.
struct AddressRecord {
    VEV_PORT port;
    uint8_t session[4];
};

/// What a request to kDirectoryService has in VEV_RDR_REQUEST::data. Each command uses some of it.
struct DirectoryData {
    AddressRecord address;
    uint16_t values[2];
    char* name;
    char* secondName;
    void* buffer;
    uint16_t bufferSize;
    /// A VEV_NONCE, or null.
    void* credential;
    /// In and out, for DirectoryCommand::List.
    uint16_t cursor;
    uint16_t count;
    uint32_t position;
    uint16_t flags;
};

#pragma pack(pop)

inline DirectoryData& DirectoryDataOf(VEV_RDR_REQUEST& request)
{
    static_assert(sizeof(DirectoryData) <= sizeof request.data);
    return *reinterpret_cast<DirectoryData*>(request.data);
}

} // namespace dos
