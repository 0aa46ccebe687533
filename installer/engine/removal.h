#pragma once

#include "installer/engine/install_profile.h"

#include <functional>

namespace installer {

/// Deletes the files that an installation placed, calls `removeItems`, and removes those of the installation's own
/// directories that are then empty. Files of the System directory only lose one use, and what cannot be deleted is
/// passed over. `proceed` is asked before each file; false stops the run there, and is then its result.
bool RemovalRun(const InstallProfile& installed, const UninstallLog& log,
                const std::function<bool(const CInstallPath&)>& proceed, const std::function<void()>& removeItems);

} // namespace installer
