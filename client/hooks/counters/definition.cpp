#include "client/hooks/counters/definition.h"

#include <algorithm>

namespace counters {
namespace {

DWORD TypeOf(DWORD counter)
{
    constexpr DWORD kRates[] = {12, 13, 18, 19, 31, 32};
    constexpr DWORD kFraction = 4;
    if (std::ranges::count(kRates, counter))
        return PERF_COUNTER_COUNTER;
    return counter == kFraction ? PERF_RAW_FRACTION : counter == kFraction + 1 ? PERF_RAW_BASE : PERF_COUNTER_RAWCOUNT;
}

} // namespace

PerformanceObject DefineObject(DWORD firstCounter, DWORD firstHelp)
{
    constexpr LONG kRateScale = -4;
    PerformanceObject object{.type = {.TotalByteLength = sizeof object,
                                      .DefinitionLength = offsetof(PerformanceObject, block),
                                      .HeaderLength = sizeof object.type,
                                      .ObjectNameTitleIndex = firstCounter,
                                      .ObjectHelpTitleIndex = firstHelp,
                                      .DetailLevel = PERF_DETAIL_ADVANCED,
                                      .NumCounters = kCounterCount,
                                      .NumInstances = PERF_NO_INSTANCES},
                             .block = {sizeof object.block + sizeof object.values}};
    for (DWORD counter = 0; counter < kCounterCount; ++counter) {
        const DWORD index = 2 * (counter + 1);
        const DWORD type = TypeOf(counter);
        object.definitions[counter] = {.ByteLength = sizeof(PERF_COUNTER_DEFINITION),
                                       .CounterNameTitleIndex = firstCounter + index,
                                       .CounterHelpTitleIndex = firstHelp + index,
                                       .DefaultScale = type == PERF_COUNTER_COUNTER ? kRateScale : 0,
                                       .DetailLevel = PERF_DETAIL_ADVANCED,
                                       .CounterType = type,
                                       .CounterSize = sizeof(uint32_t),
                                       .CounterOffset = sizeof object.block + counter * sizeof(uint32_t)};
    }
    return object;
}

} // namespace counters
