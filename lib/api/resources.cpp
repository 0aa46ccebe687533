#include "lib/api/resources.h"

#include "platform/base/registry.h"

namespace api {
namespace {

using base::RegistryKey;

constexpr char kLibraryName[] = "ORXAPIR.DLL";

HMODULE resourceModule;

std::optional<std::string> InstalledPath()
{
    const auto client = RegistryKey::Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar");
    auto home = client.ReadString("HOME");
    if (!home) {
        // The administration tools can be installed without the client.
        home = RegistryKey::Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Administration").ReadString("HOME");
        if (!home)
            return std::nullopt;
        *home += "\\Vev";
    }
    return *home + "\\Resource\\" + client.ReadString("Location").value_or("USA") + "\\" + kLibraryName;
}

} // namespace

bool LoadResources()
{
    if (const auto path = InstalledPath())
        resourceModule = LoadLibraryA(path->c_str());
    if (!resourceModule)
        resourceModule = LoadLibraryA(kLibraryName);
    if (!resourceModule) {
        MessageBoxA(nullptr,
                    "ORXAPIR.DLL's resource file could not be found.  You can not run any program that uses "
                    "ORXAPIR.DLL without this file.  See your administrator for more information.",
                    "Orvex API", MB_ICONERROR);
    }
    return resourceModule != nullptr;
}

void FreeResources()
{
    const base::Library released(std::exchange(resourceModule, nullptr));
}

HMODULE ResourceModule()
{
    return resourceModule;
}

std::string ResourceText(UINT id)
{
    return base::LoadText(resourceModule, id);
}

} // namespace api
