#include "client/hooks/dos_device/sockets/control_blocks.h"

#include "platform/base/immortal.h"

#include <algorithm>

namespace dos {
namespace {

base::Immortal<base::CriticalSection> g_lock;

/// A block is free while its process is 0.
ControlBlock g_blocks[50];
/// They are used in turn, so that a late notice seldom names one that serves another request by then.
size_t g_next;

ControlBlock* FindBlock(uint16_t process, const auto& matches)
{
    auto* found =
        std::ranges::find_if(g_blocks, [&](auto& block) { return block.process == process && matches(block); });
    return found == std::end(g_blocks) ? nullptr : found;
}

} // namespace

std::unique_lock<base::CriticalSection> LockRelay()
{
    return std::unique_lock(*g_lock);
}

void ControlBlock::CopyResults() const
{
    record->count = request.count;
    record->status = request.status;
    record->flags = request.flags;
    record->hops = request.hops;
    record->kind = request.kind;
    if (isReceive)
        record->peer = request.peer;
}

ControlBlock* Activate(const ControlBlock& prepared)
{
    for (size_t tries = 0; tries < std::size(g_blocks); ++tries) {
        ControlBlock& block = g_blocks[g_next++ % std::size(g_blocks)];
        if (block.process != 0)
            continue;
        block = prepared;
        if (block.request.flags & kVectored)
            block.request.data = block.buffers;
        return &block;
    }
    return nullptr;
}

void Free(ControlBlock& block)
{
    block.process = 0;
}

void FreeBlocksOf(uint16_t process)
{
    for (ControlBlock& block : g_blocks) {
        if (process == 0 || block.process == process)
            Free(block);
    }
}

ControlBlock* BlockNamedByDriver(uint16_t process, uint32_t address)
{
    return FindBlock(process, [&](ControlBlock& block) { return reinterpret_cast<uintptr_t>(&block) == address; });
}

ControlBlock* BlockWithKey(uint16_t process, uint32_t key)
{
    return FindBlock(process, [&](ControlBlock& block) { return block.key == key; });
}

} // namespace dos
