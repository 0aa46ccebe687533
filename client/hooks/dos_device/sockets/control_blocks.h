// The sends and receives that the driver is working on. Use them under LockRelay.
#pragma once

#include "client/hooks/dos_device/sockets/records.h"
#include "platform/base/sync.h"

namespace dos {

/// Guards all of the relay's lists.
[[nodiscard]] std::unique_lock<base::CriticalSection> LockRelay();

struct ControlBlock {
    static constexpr size_t kMostBuffers = 4;

    /// First, because the driver names a block by this address.
    VEV_SOCKET_REQ request;
    SocketBuffer buffers[kMostBuffers];
    SocketRecord* record;
    uint32_t key;
    uint16_t process;
    bool isReceive;

    /// Into the DOS record.
    void CopyResults() const;
};

/// A lasting copy; null when all are in use.
ControlBlock* Activate(const ControlBlock& prepared);
void Free(ControlBlock& block);
/// Process 0 stands for all.
void FreeBlocksOf(uint16_t process);

/// Each is null unless there is such an active block.
ControlBlock* BlockNamedByDriver(uint16_t process, uint32_t address);
ControlBlock* BlockWithKey(uint16_t process, uint32_t key);

} // namespace dos
