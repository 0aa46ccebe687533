#include "client/support/common/edition.h"

#include "client/support/common/resource_folder.h"

namespace common {

std::optional<std::string> AdministrationHome()
{
    return base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Administration").ReadString("Home");
}

std::string SetupLocation(const base::RegistryKey& setup)
{
    constexpr size_t kLongestSetupLocation = 31;
    return ReadLocation(setup, kLongestSetupLocation).value_or("FRANCE");
}

int LogoBackground()
{
    constexpr BYTE kFirstVersionWithGreyDialogs = 4;
    return LOBYTE(GetVersion()) >= kFirstVersionWithGreyDialogs ? COLOR_3DFACE : COLOR_WINDOW;
}

} // namespace common
