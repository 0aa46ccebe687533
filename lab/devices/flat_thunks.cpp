// The flat thunks of Windows 95. The 16-bit halves are 32-bit libraries under their names, in lab/hosts/update.
#include "lab/shared/segmented_pointer.h"
#include "platform/base/library.h"

#include <cstring>

namespace lab {

extern "C" BOOL WINAPI LabThunkConnect(update::ThunkData* thunk, const char* dataName, const char* library16,
                                       const char*, HMODULE, DWORD reason)
{
    if (reason == DLL_PROCESS_DETACH)
        return FreeLibrary(static_cast<HMODULE>(thunk->connection));
    base::Library partner(LoadLibraryA(library16));
    const auto* offered = base::FindExport<const update::ThunkData>(partner.Get(), dataName);
    if (!offered || offered->tableSize != thunk->tableSize)
        return FALSE;
    std::memcpy(thunk->table, offered->table, thunk->tableSize);
    thunk->connection = partner.Release();
    return TRUE;
}

extern "C" void* WINAPI LabMapSegmentedPointer(update::SegmentedPointer pointer)
{
    return ToFlat(pointer);
}

} // namespace lab
