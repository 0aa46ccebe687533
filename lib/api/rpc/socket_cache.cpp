#include "lib/api/rpc/socket_cache.h"

#include "lib/wire/port.h"
#include "lib/wire/status.h"
#include "platform/base/immortal.h"
#include "platform/base/sync.h"

#include <algorithm>
#include <array>

namespace api {
namespace {

struct Entry {
    uint32_t socket = 0;
    uint32_t kind = 0;
    uint32_t uses = 0; ///< 0 marks a free entry
    bool busy = false;
    bool outdated = false;
    uint32_t key = 0;
    VEV_PORT destination{};

    void Close()
    {
        if (uses > 0)
            RpcCloseSocket(socket, wire::AddressOf(destination).family, VEV_SOCKET_DATAGRAM);
        *this = {};
    }
};

struct Cache {
    base::CriticalSection lock;
    std::array<Entry, 20> entries;
    uint16_t portOptions = 0;
};

base::Immortal<Cache> cache;

Entry* Find(uint32_t socket, uint32_t kind)
{
    const auto entry = std::ranges::find_if(
        cache->entries, [&](const Entry& e) { return e.uses > 0 && e.socket == socket && e.kind == kind; });
    return entry == cache->entries.end() ? nullptr : entry;
}

Status WINAPI Locate(uint32_t kind, uint32_t, const VEV_PORT* destination, uint32_t* socket, uint32_t key)
{
    const std::scoped_lock lock(cache->lock);
    Entry* victim = nullptr;
    for (Entry& entry : cache->entries) {
        if (entry.busy)
            continue;
        if (entry.uses > 0 && entry.destination == *destination && entry.key == key) {
            entry.busy = true;
            entry.uses += entry.uses < UINT32_MAX;
            *socket = entry.socket;
            return VEV_OK;
        }
        if (!victim || entry.uses < victim->uses)
            victim = &entry;
    }
    if (!victim)
        return VEV_ALL_SOCKETS_BUSY;

    victim->Close();
    if (const Status status = RpcOpenSocket(socket, wire::AddressOf(*destination).family, VEV_SOCKET_DATAGRAM,
                                            VEV_ANY_PROTOCOL, nullptr, cache->portOptions))
        return status;
    *victim = {.socket = *socket, .kind = kind, .uses = 1, .busy = true, .key = key, .destination = *destination};
    return VEV_OK;
}

Status WINAPI Release(uint32_t socket, uint32_t kind, uint32_t)
{
    const std::scoped_lock lock(cache->lock);
    if (Entry* entry = Find(socket, kind)) {
        entry->busy = false;
        if (entry->outdated)
            entry->Close();
    }
    return VEV_OK;
}

Status WINAPI Kill(uint32_t socket, uint32_t kind, uint32_t)
{
    const std::scoped_lock lock(cache->lock);
    if (Entry* entry = Find(socket, kind))
        entry->Close();
    return VEV_OK;
}

} // namespace

void FlushSocketCache()
{
    const std::scoped_lock lock(cache->lock);
    for (Entry& entry : cache->entries) {
        if (entry.busy)
            entry.outdated = true;
        else
            entry.Close();
    }
}

void CloseAllSockets()
{
    const std::scoped_lock lock(cache->lock);
    for (Entry& entry : cache->entries)
        entry.Close();
}

bool WasReused(uint32_t socket, uint32_t kind)
{
    const std::scoped_lock lock(cache->lock);
    const Entry* entry = Find(socket, kind);
    return entry && entry->uses > 1;
}

void SetClientPortOptions(uint16_t options)
{
    const std::scoped_lock lock(cache->lock);
    cache->portOptions = options;
}

} // namespace api

VEV_LOCATE_HOOK v__locate = api::Locate;
VEV_SOCKET_HOOK v__release = api::Release;
VEV_SOCKET_HOOK v__kill = api::Kill;
