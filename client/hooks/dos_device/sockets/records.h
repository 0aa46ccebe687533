// The 16-bit forms of the protocol stack's records, and what the stack does only for DOS processes.
#pragma once

#include "client/hooks/dos_device/dos_call.h"
#include "orvex/devices.h"

namespace dos {

/// Through this device the `threadId` of a call is the number of a DOS process. For one that VEV_OP_OPEN_SESSION has
/// registered, VEV_OP_WAIT and the notices of VEV_OP_NOTIFY name a pending VEV_SOCKET_REQ that has completed.
constexpr char kDosStackDevice[] = VEV_STACK_DEVICE "TOLV";

// Flags of a request
constexpr uint16_t kLeavePending = 0x01;
/// `data` leads to `length` SocketBuffer records.
constexpr uint16_t kVectored = 0x10;

struct SocketBuffer {
    char* data;
    uint32_t length;
};

#pragma pack(push, 1)

struct RequestBlock {
    static constexpr uint16_t kCarriesProcess = 0xFEFE;

    uint16_t opcode;
    /// kCarriesProcess; in the long form, the offset of the record.
    uint16_t mode;
    Result result;
    uint16_t unused;
    uint16_t routineSegment;
    /// In the short form. In both it is the key by which DOS knows the request.
    FarPointer record;
    uint16_t process;
};
static_assert(sizeof(RequestBlock) == 16);

struct SocketRecord {
    uint16_t count;
    uint16_t status;
    uint16_t socket;
    uint16_t longFormBuffer;
    uint16_t length;
    uint16_t flags;
    VEV_PORT peer;
    uint16_t timeout;
    uint16_t hops;
    uint16_t kind;
    FarPointer shortFormBuffer;

    uint32_t Ticks() const { return timeout == UINT16_MAX ? VEV_WAIT_FOREVER : timeout; }
};
static_assert(sizeof(SocketRecord) == 38);

struct BufferEntry {
    /// Segment and offset in the long form, offset and segment in the short.
    uint16_t address[2];
    uint16_t length;
    uint16_t unused;
};

struct OpenRecord {
    uint16_t longFormSocket;
    uint16_t family;
    uint16_t type;
    uint16_t protocol;
    uint16_t longFormAddress;
    uint16_t portWord;
    FarPointer shortFormSocket;
    FarPointer shortFormAddress;
};
static_assert(sizeof(OpenRecord) == 20);

/// The long form ends after `value`.
struct NotifyRecord {
    uint16_t longFormRoutine;
    uint16_t longFormContext;
    uint16_t value;
    FarPointer shortFormRoutine;
    FarPointer shortFormContext;
};

struct NotificationRecord {
    uint16_t process;
    uint32_t key;
    uint16_t answer;
    FarPointer context;
    FarPointer routine;
    uint16_t segment;
};
static_assert(sizeof(NotificationRecord) == 18);

#pragma pack(pop)

} // namespace dos
