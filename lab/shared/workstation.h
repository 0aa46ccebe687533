// What the workstation's drivers remember. It lives in memory that the lab server keeps, so all processes of the
// workstation see it and it outlives each of them.
#pragma once

#include "lab/shared/frame.h"
#include "platform/base/sync.h"

#include <atomic>
#include <span>
#include <type_traits>

namespace lab {

/// A workstation variable of the redirector.
class Variable {
public:
    static constexpr size_t kSize = 256;

    void Read(void* buffer, size_t size);
    void Write(const void* data, size_t size);

private:
    std::atomic_flag m_busy;
    uint8_t m_bytes[kSize];
};

/// Which process's UDP socket stands for a native port.
struct PortBinding {
    std::atomic<DWORD> process; ///< 0 when the port is free
    std::atomic<uint16_t> udpPort;
};

struct Workstation {
    uint16_t serverUdpPort;
    Address address;
    uint8_t adapter[6];

    // Settings that tests change.
    std::atomic<bool> driversRunning;
    std::atomic<bool> leaveRequestsPending;
    std::atomic<uint32_t> tickMilliseconds;
    /// The length of a tick once the lab knows that nothing more will arrive.
    std::atomic<uint32_t> silentTickMilliseconds;

    std::atomic<uint32_t> nextFreePort;
    std::atomic<uint16_t> lastClosedPort;
    PortBinding ports[kPortCount];
    Variable variables[64];
};

/// Null when no lab server runs.
Workstation* FindWorkstation();

/// For the lab server alone.
Workstation& CreateWorkstation();
/// Zeroes the variables and the shared blocks.
void ClearWorkstation();

void* FindSharedBlock(const char* name, size_t size);

/// More state of the same kind, all zero at first and after a reset. Change it under a WorkstationLock.
template <typename T>
T& SharedBlock(const char* name)
{
    static_assert(std::is_standard_layout_v<T> && std::is_trivially_destructible_v<T>);
    return *static_cast<T*>(FindSharedBlock(name, sizeof(T)));
}

/// One recursive lock for all processes of the workstation.
class WorkstationLock : base::MutexHold {
public:
    WorkstationLock();
};

} // namespace lab
