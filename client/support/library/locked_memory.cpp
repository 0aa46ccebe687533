/*
 * Hands out zero-filled global memory as a locked pointer, which the caller owns and gives back
 * through GlobalFreeLocked().
 */
#include "orvex/client_support.h"
#include "platform/base/handle.h"

void* WINAPI GlobalAllocLocked(DWORD bytes)
{
    base::GlobalMemory block(GlobalAlloc(GHND, bytes));
    void* memory = block ? GlobalLock(block.Get()) : nullptr;
    // If the lock fails, block keeps the memory and frees it.
    if (memory)
        block.Release();
    return memory;
}

HGLOBAL WINAPI GlobalFreeLocked(void* memory)
{
    const HGLOBAL block = memory ? GlobalHandle(memory) : nullptr;
    if (!block)
        return nullptr;
    GlobalUnlock(block);
    return GlobalFree(block);
}
