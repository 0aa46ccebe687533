// What differs between the Windows NT and the Windows 95 build.
#pragma once

#include "platform/base/registry.h"

namespace common {

/// The client's home when the machine names none of its own.
std::optional<std::string> FallbackHome();

/// The location that setup's key names.
std::string SetupLocation(const base::RegistryKey& setup);

/// The system colour around a logo.
int LogoBackground();

} // namespace common
