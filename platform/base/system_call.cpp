#include "platform/base/system_call.h"

#include "platform/base/registry.h"

namespace base {

HMODULE SystemCallProvider(const char* systemLibrary, const char* name)
{
    // Neither library is ever freed: callers keep the addresses for the life of the process.
    static const HMODULE substitute = [] {
        const auto path = RegistryKey::Open(HKEY_LOCAL_MACHINE, kSystemCallKey).ReadString(kSystemCallValue);
        return path ? LoadLibraryA(path->c_str()) : nullptr;
    }();
    return substitute && GetProcAddress(substitute, name) ? substitute : LoadLibraryA(systemLibrary);
}

} // namespace base
