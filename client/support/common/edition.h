// What differs between the Windows NT and the Windows 95 build.
#pragma once

#include "platform/base/registry.h"

namespace common {

/// The home of an installation of the administration tools alone, which keeps the client below it.
std::optional<std::string> AdministrationHome();

/// The location that setup's key names.
std::string SetupLocation(const base::RegistryKey& setup);

/// The system colour around a logo.
int LogoBackground();

} // namespace common
