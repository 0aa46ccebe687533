// Wine's winspool.drv ignores the registered print providers and takes its one table from a library of this name, so
// this one hands it the table of the first provider that is registered.
#include "client/providers/print/interface.h"
#include "platform/base/guarded.h"
#include "platform/base/library.h"
#include "platform/base/registry.h"

BOOL WINAPI InitializePrintProvidor(PRINTPROVIDOR* table, DWORD size, wchar_t* registryPath)
{
    return base::Guarded(FALSE, [&] {
        const auto providers =
            base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SYSTEM\\CurrentControlSet\\Control\\Print\\Providers");
        for (const std::string& name : providers.ReadStrings("Order").value_or(std::vector<std::string>())) {
            const auto file = base::RegistryKey::Open(providers.Get(), name).ReadString("Name");
            // Like the spooler, it never frees a provider.
            const HMODULE provider = file ? LoadLibraryA(file->c_str()) : nullptr;
            if (const auto initialize =
                    base::FindExport<decltype(InitializePrintProvidor)>(provider, "InitializePrintProvidor"))
                return initialize(table, size, registryPath);
        }
        return FALSE;
    });
}
