// A server's configuration and its slots. Each comes as two lists, which the caller walks as one.

#include "lib/api/servers/server_service.h"
#include "orvex/servers.h"

#include <utility>

namespace api {
namespace {

constexpr rpc::Procedure kOldConfiguration{kServerService, 9, 900_ticks};
constexpr rpc::Procedure kFirstSlots{kServerService, 27, 900_ticks};
constexpr rpc::Procedure kSecondSlots{kServerService, 28, 900_ticks};
constexpr rpc::Procedure kConfiguration{kServerService, 60, 900_ticks};

enum Phase : uint16_t {
    kFirstList,
    kSecondList,
    kFinished,
};

/// A walk that has ended, or failed, starts anew.
void Restart(uint16_t& phase, uint16_t index)
{
    if (phase == kFinished && index == 0)
        phase = kFirstList;
}

/// A fetched list, kept in the caller's state from one call to the next.
template <typename Entry>
struct HeldList {
    uint16_t count;
    Entry entries[64];
};

/// The reply field that fills a held list with at most `most` entries, each read by `readEntry`.
template <typename Entry>
auto Into(HeldList<Entry>& list, size_t most, void (*readEntry)(wire::Reader&, Entry&))
{
    return [&list, most, readEntry](wire::Reader& reply) {
        list.count = reply.Read<uint16_t>();
        if (list.count > most)
            return reply.Fail();
        for (Entry& entry : std::span(list.entries, list.count))
            readEntry(reply, entry);
    };
}

void Drop(void*& list)
{
    std::free(std::exchange(list, nullptr));
}

/// Hands out the entry at the index. When there is none, drops the list and moves on to the next phase.
template <typename Entry>
bool Deliver(void*& list, uint16_t& phase, uint16_t& index, Entry& entry)
{
    if (const auto* held = static_cast<HeldList<Entry>*>(list); held && index < held->count) {
        entry = held->entries[index++];
        return true;
    }
    Drop(list);
    ++phase;
    index = 0;
    return false;
}

template <typename Entry>
Status Finish(Status status, uint16_t& phase, uint16_t& index, Entry& entry)
{
    phase = kFinished;
    index = 0;
    entry = {};
    return status;
}

void ReadDisk(wire::Reader& reply, VEV_SVR_CONFIG_ITEM& item)
{
    item.kind = VEV_CONFIG_DISK;
    reply(item.name, item.values.disk);
}

void ReadPrinter(wire::Reader& reply, VEV_SVR_CONFIG_ITEM& item)
{
    item.kind = VEV_CONFIG_PRINTER;
    reply(item.name, item.values.printer);
}

Status FetchConfiguration(const VEV_PORT& port, VEV_SVR_CONFIG_ENUM& state)
{
    constexpr size_t kMostDisks = 32, kMostPrinters = 64;
    constexpr size_t kMostOldDisks = 12, kMostOldPrinters = 20;

    state.firstList = state.secondList = nullptr;
    auto disks = base::Allocate<HeldList<VEV_SVR_CONFIG_ITEM>>();
    auto printers = base::Allocate<HeldList<VEV_SVR_CONFIG_ITEM>>();
    if (!disks || !printers)
        return VEV_NO_MEMORY;
    const auto fetch = [&](const rpc::Procedure& procedure, size_t mostDisks, size_t mostPrinters) {
        return rpc::Call(port, procedure, rpc::In(),
                         rpc::Out(Into(*disks, mostDisks, ReadDisk), Into(*printers, mostPrinters, ReadPrinter)));
    };
    Status status = fetch(kConfiguration, kMostDisks, kMostPrinters);
    if (status == VEV_NO_SUCH_PROCEDURE)
        status = fetch(kOldConfiguration, kMostOldDisks, kMostOldPrinters);
    if (status)
        return status;
    state.firstList = disks.release();
    state.secondList = printers.release();
    return VEV_OK;
}

void ReadFirstSlot(wire::Reader& reply, VEV_SLOT_INFO& slot)
{
    reply(slot.values[0], slot.name, slot.values[2], slot.text, slot.values[3]);
}

void ReadSecondSlot(wire::Reader& reply, VEV_SLOT_INFO& slot)
{
    reply(slot.values[0], slot.values[1], slot.name, slot.values[2], slot.text);
}

Status FetchSlots(const VEV_PORT& port, VEV_SLOT_ENUM& state)
{
    constexpr size_t kMostFirstSlots = 20, kMostSecondSlots = 42;

    state.list = nullptr;
    auto slots = base::Allocate<HeldList<VEV_SLOT_INFO>>();
    if (!slots)
        return VEV_NO_MEMORY;
    const Status status =
        state.phase == kFirstList
            ? rpc::Call(port, kFirstSlots, rpc::In(), Into(*slots, kMostFirstSlots, ReadFirstSlot))
            : rpc::Call(port, kSecondSlots, rpc::In(), Into(*slots, kMostSecondSlots, ReadSecondSlot));
    if (status == VEV_OK)
        state.list = slots.release();
    return status;
}

} // namespace
} // namespace api

using namespace api;

VEV_STATUS WINAPI VevGetSvrConfig(const VEV_PORT* port, uint16_t* index, VEV_SVR_CONFIG_ENUM* state,
                                  VEV_SVR_CONFIG_ITEM* item)
{
    if (!port || !index || !state || !item)
        return VEV_NO_DESTINATION;
    Restart(state->phase, *index);
    if (state->phase == kFirstList && *index == 0) {
        if (const Status status = FetchConfiguration(*port, *state))
            return Finish(status, state->phase, *index, *item);
    }
    while (state->phase < kFinished) {
        if (Deliver(state->phase == kFirstList ? state->firstList : state->secondList, state->phase, *index, *item))
            return VEV_OK;
    }
    return Finish(VEV_OK, state->phase, *index, *item);
}

VEV_STATUS WINAPI VevGetSlotInfo(const VEV_PORT* port, uint16_t* index, VEV_SLOT_ENUM* state, VEV_SLOT_INFO* slot)
{
    if (!port || !index || !state || !slot)
        return VEV_NO_DESTINATION;
    Restart(state->phase, *index);
    while (state->phase < kFinished) {
        if (const Status status = *index == 0 ? FetchSlots(*port, *state) : VEV_OK)
            return Finish(status, state->phase, *index, *slot);
        if (Deliver(state->list, state->phase, *index, *slot))
            return VEV_OK;
    }
    return Finish(VEV_OK, state->phase, *index, *slot);
}
