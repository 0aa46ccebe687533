// The one object that the library offers, as a performance monitor reads it.
#pragma once

#include "client/hooks/transport_device.h"

#include <windows.h>

#include <winperf.h>

#include <iterator>

namespace counters {

constexpr size_t kCounterCount = std::size(VEV_PERF_BLOCK{}.counters);

struct PerformanceObject {
    PERF_OBJECT_TYPE type;
    PERF_COUNTER_DEFINITION definitions[kCounterCount];
    PERF_COUNTER_BLOCK block;
    VEV_PERF_BLOCK values;
    /// Counted in the object's length, but not in the block's.
    uint32_t end;
} __attribute__((packed, aligned(4)));
static_assert(sizeof(PerformanceObject) == 1524);

/// With every value 0. The two indexes are those of the object's name and help text.
PerformanceObject DefineObject(DWORD firstCounter, DWORD firstHelp);

} // namespace counters
