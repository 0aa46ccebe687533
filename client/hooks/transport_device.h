// The requests of the transport's driver.
#pragma once

#include <cstdint>

/// For the sockets layer, and for programs.
#define VEV_TRANSPORT_DEVICE "\\Device\\Vev"
#define VEV_TRANSPORT_FILE "\\\\.\\Vev"

#define VEV_WSH_CONTROL_CODE 0x122000  ///< VEV_WSH_REQUEST
#define VEV_PERF_CONTROL_CODE 0x122004 ///< out: VEV_PERF_BLOCK

// VEV_WSH_REQUEST::kind
#define VEV_WSH_DATAGRAM_BOUND 1
#define VEV_WSH_STREAM_BOUND 2
#define VEV_WSH_SEND_TIMEOUT 3
#define VEV_WSH_RECEIVE_TIMEOUT 4

struct VEV_WSH_REQUEST {
    uint32_t kind;
    /// A time-out is in ticks of 200 milliseconds, and -1 for none.
    int32_t value;
    uint32_t reserved;
};

struct VEV_PERF_BLOCK {
    uint32_t counters[33];
};
static_assert(sizeof(VEV_WSH_REQUEST) == 12 && sizeof(VEV_PERF_BLOCK) == 132);
