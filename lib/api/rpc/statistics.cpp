// A server program's statistics of its procedures, and the control procedure through which they are read.
#include "lib/api/rpc/timeouts.h"
#include "lib/api/tasking/daemon.h"
#include "lib/wire/status.h"
#include "orvex/rpc_statistics.h"
#include "platform/base/guarded.h"
#include "platform/base/immortal.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"

#include <algorithm>
#include <ctime>
#include <map>

namespace api {
namespace {

constexpr size_t kIndexed = 256;

struct Statistics {
    base::CriticalSection lock;
    VEV_PROC_INFO indexed[kIndexed] = {};
    std::map<uint16_t, VEV_PROC_INFO> chained;
    /// Of the registered procedures.
    std::map<uint16_t, std::string> names;
    bool initialised = false;
    uint16_t enabled = 0;
    uint32_t slowSeconds = 0;
    uint16_t spareValue = 0;
};

base::Immortal<Statistics> statistics;

VEV_TIME_T Now()
{
    return static_cast<VEV_TIME_T>(std::time(nullptr));
}

void Register(const VEV_PROC_NAME& procedure)
{
    const uint16_t number = procedure.procedure;
    const std::string& name = statistics->names[number] = base::OrEmpty(procedure.name);
    VEV_PROC_INFO* entry = VevFindProcInfoEntry(number);
    if (!entry) {
        VEV_PROC_INFO* last = &statistics->indexed[number % kIndexed];
        while (last->next)
            last = last->next;
        entry = last->next = &statistics->chained[number];
    }
    *entry = {number, name.c_str(), {}, entry->next};
}

void ResetCounters()
{
    for (VEV_PROC_INFO& first : statistics->indexed) {
        for (VEV_PROC_INFO* entry = &first; entry; entry = entry->next)
            entry->counters = {};
    }
}

uint16_t HighestProcedure()
{
    return statistics->names.empty() ? 0 : statistics->names.rbegin()->first;
}

void List(uint16_t start, decltype(VEV_RPC_CONTROL::list)& list)
{
    auto next = statistics->names.lower_bound(start);
    for (; next != statistics->names.end() && list.count < std::size(list.entries); ++next) {
        auto& entry = list.entries[list.count++];
        entry.procedure = next->first;
        base::CopyText(entry.name, next->second);
        entry.counters = VevFindProcInfoEntry(next->first)->counters;
    }
    list.index = next != statistics->names.end() ? next->first : std::max<int>(start, HighestProcedure() + 1);
}

void Control(const VEV_RPC_CONTROL& request, VEV_RPC_CONTROL& reply)
{
    const std::scoped_lock lock(statistics->lock);
    switch (request.type) {
    case VEV_CONTROL_LIST:
        return List(request.list.index, reply.list);
    case VEV_CONTROL_GET_SETTINGS:
        reply.settings = {0, statistics->enabled, statistics->slowSeconds, HighestProcedure()};
        return;
    case VEV_CONTROL_STATISTICS:
        if (request.settings.operation == VEV_STATISTICS_RESET)
            ResetCounters();
        if (request.settings.operation == VEV_STATISTICS_CONFIGURE) {
            statistics->enabled = request.settings.enabled;
            statistics->slowSeconds = request.settings.slowSeconds;
        }
        return;
    case VEV_CONTROL_SET_VALUE:
        statistics->spareValue = request.word;
        [[fallthrough]];
    case VEV_CONTROL_GET_VALUE:
        reply.word = statistics->spareValue;
        return;
    case VEV_CONTROL_SET_TIMEOUTS:
        SetLocalTimeouts(std::to_array(request.ticks));
        [[fallthrough]];
    case VEV_CONTROL_GET_TIMEOUTS:
        std::ranges::copy(LocalTimeouts(), reply.ticks);
        return;
    }
}

} // namespace
} // namespace api

using namespace api;

void WINAPI VevInitNetrpcStats(uint16_t count, const VEV_PROC_NAME* procedures)
{
    const std::scoped_lock lock(statistics->lock);
    ResetCounters();
    if (std::exchange(statistics->initialised, true) || !procedures)
        return;
    base::Guarded([&] { std::for_each_n(procedures, count, Register); });
}

VEV_PROC_INFO* WINAPI VevFindProcInfoEntry(uint16_t procedure)
{
    const std::scoped_lock lock(statistics->lock);
    if (procedure < kIndexed)
        return &statistics->indexed[procedure];
    const auto found = statistics->chained.find(procedure);
    return found == statistics->chained.end() ? nullptr : &found->second;
}

uint16_t WINAPI VevStartNetrpcStatsRecord(uint16_t procedure, uint32_t first, uint32_t second, VEV_TIME_T* start)
{
    const VEV_TIME_T now = Now();
    {
        const std::scoped_lock lock(statistics->lock);
        if (statistics->enabled != 1)
            return statistics->enabled;
        if (VEV_PROC_INFO* entry = VevFindProcInfoEntry(procedure)) {
            ++entry->counters.calls;
            ++entry->counters.inProgress;
        }
    }
    if (start)
        *start = now;
    if (const auto hook = TaskerFunctions().callStarted)
        hook(procedure, first, second, now);
    return 1;
}

void WINAPI VevEndNetrpcStatsRecord(uint16_t procedure, uint32_t first, uint32_t second, VEV_TIME_T start)
{
    const VEV_TIME_T now = Now();
    const uint32_t seconds = std::max(now - start, 0);
    if (VEV_PROC_INFO* entry = VevFindProcInfoEntry(procedure)) {
        const std::scoped_lock lock(statistics->lock);
        VEV_PROC_COUNTERS& counters = entry->counters;
        // The counters may have been reset while the call ran.
        counters.inProgress -= counters.inProgress > 0;
        counters.totalSeconds += seconds;
        counters.longestSeconds = std::max(counters.longestSeconds, seconds);
        counters.slowCalls += seconds >= statistics->slowSeconds;
    }
    if (const auto hook = TaskerFunctions().callEnded)
        hook(procedure, first, second, now, seconds);
}

VEV_STATUS WINAPI s_NetrpcStats(uint32_t, const VEV_RPC_CONTROL* request, VEV_RPC_CONTROL* reply)
{
    // A server may pass one record as both.
    const VEV_RPC_CONTROL asked = *request;
    *reply = {asked.type};
    Control(asked, *reply);
    if (const auto hook = TaskerFunctions().initialise;
        hook && asked.type == VEV_CONTROL_STATISTICS && asked.settings.operation == VEV_STATISTICS_CALL_HOOK)
        hook();
    return VEV_OK;
}
