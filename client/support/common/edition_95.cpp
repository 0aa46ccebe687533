#include "client/support/common/edition.h"

#include "client/support/common/resource_folder.h"

namespace common {

std::optional<std::string> AdministrationHome()
{
    return std::nullopt;
}

std::string SetupLocation(const base::RegistryKey& setup)
{
    return ReadLocation(setup).value_or(kDefaultLocation);
}

int LogoBackground()
{
    return COLOR_BTNFACE;
}

} // namespace common
