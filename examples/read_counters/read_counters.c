/* Reads a performance object by the index of its name, as a performance monitor does: read_counters 1000 */
#include <windows.h>

#include <winperf.h>

#include <stdio.h>

static void PrintObject(const PERF_OBJECT_TYPE* object)
{
    const BYTE* values = (const BYTE*)object + object->DefinitionLength;
    const BYTE* next = (const BYTE*)object + object->HeaderLength;
    printf("Object %lu has %lu counters\n", object->ObjectNameTitleIndex, object->NumCounters);
    for (DWORD i = 0; i < object->NumCounters; ++i) {
        const PERF_COUNTER_DEFINITION* counter = (const PERF_COUNTER_DEFINITION*)next;
        printf("%lu: %lu\n", counter->CounterNameTitleIndex, *(const DWORD*)(values + counter->CounterOffset));
        next += counter->ByteLength;
    }
}

int main(int count, char** arguments)
{
    if (count != 2) {
        fprintf(stderr, "usage: read_counters INDEX\n");
        return 1;
    }
    static DWORD buffer[16384];
    DWORD size = sizeof buffer / 2;
    const LSTATUS error = RegQueryValueExA(HKEY_PERFORMANCE_DATA, arguments[1], NULL, NULL, (BYTE*)buffer, &size);
    RegCloseKey(HKEY_PERFORMANCE_DATA);
    const PERF_DATA_BLOCK* data = (const PERF_DATA_BLOCK*)buffer;
    if (error != ERROR_SUCCESS || data->NumObjectTypes == 0) {
        fprintf(stderr, "read_counters: no such object (error %ld)\n", error);
        return 1;
    }
    /* Windows puts the object right behind the header. Wine leaves a gap of zeros, for which half the buffer is kept.
     */
    const DWORD* object = buffer + data->HeaderLength / sizeof(DWORD);
    while (*object == 0)
        ++object;
    PrintObject((const PERF_OBJECT_TYPE*)object);
    return 0;
}
