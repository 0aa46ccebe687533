// The settings of the Windows 95 client.
#pragma once

#include "platform/base/registry.h"

namespace programs {

base::RegistryKey ClientSettings();

/// Where the client's programs are installed.
std::optional<std::string> ProgramFolder();

/// Whether this program was started from the drive of the network's files, which a logout takes from under it.
bool RunsFromNetworkFiles();

} // namespace programs
