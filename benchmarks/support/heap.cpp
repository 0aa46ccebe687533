#include "benchmarks/support/figures.h"

#include <span>

namespace bench {

size_t HeapBytes()
{
    HANDLE heaps[64];
    size_t bytes = 0;
    for (const HANDLE heap : std::span(heaps, GetProcessHeaps(std::size(heaps), heaps))) {
        HeapLock(heap);
        for (PROCESS_HEAP_ENTRY entry{}; HeapWalk(heap, &entry);)
            bytes += (entry.wFlags & PROCESS_HEAP_ENTRY_BUSY) ? entry.cbData : 0;
        HeapUnlock(heap);
    }
    return bytes;
}

} // namespace bench
