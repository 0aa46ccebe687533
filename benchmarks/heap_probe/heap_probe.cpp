#include "benchmarks/support/figures.h"

/// A thread function, for CreateRemoteThread.
extern "C" DWORD WINAPI CountHeapBytes(void*)
{
    return bench::HeapBytes();
}
