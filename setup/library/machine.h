// What the registry says about this machine, its client and the current run of setup. Unknown paths are empty.
#pragma once

#include <string>

namespace setup {

constexpr char kDefaultLocation[] = "USA";

/// Whether the directory service runs here. Its installation then owns the transport and the computer's name.
bool IsServerMachine();
/// A server that still uses some of the client's files itself.
bool IsOldServerMachine();
bool IsWindowsNt31();

std::string HomeDirectory();
/// The same, even when removal has since unregistered it.
std::string LastKnownHome();
/// The future home directory, which is recorded only while setup runs.
std::string InstallPath();
/// The folder to work on: the install path, else the last known home.
std::string ClientPath();
/// That folder's resources, or one location's.
std::string ResourcePath(const std::string& location = "");

/// A value of setup's own key.
std::string SetupValue(const char* name);
void SetSetupValue(const char* name, const std::string& text);
std::string SetupLocation();

/// A path as part of a command line.
std::string QuoteIfBlank(const std::string& path);
/// For DOS and Program Manager, which take no quotation marks: a path below ClientPath, with that part in its short
/// form if it holds a blank. A volume without short names leaves the blank.
std::string ShortenIfBlank(const std::string& path);

} // namespace setup
