// The registry and the files of the test's workstation, in forms that are easy to compare.
#pragma once

#include "platform/base/registry.h"
#include "tests/support/window_driver.h"

namespace test {

/// Keys under HKEY_LOCAL_MACHINE.
inline const std::string kTolmar = "SOFTWARE\\Tolmar\\";
inline const std::string kServices = "SYSTEM\\CurrentControlSet\\Services\\";
inline const std::string kControl = "SYSTEM\\CurrentControlSet\\Control\\";
inline const std::string kWinlogon = "SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion\\Winlogon";
inline const std::string kNetworkCards = "SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion\\NetworkCards";

/// Creates the key.
base::RegistryKey Key(const std::string& path);
bool KeyExists(const std::string& path);
/// A number in decimal, a list with "|" between its elements, or "(none)".
std::string Value(const std::string& path, const char* name);
/// "(none)" for a file that is not there.
std::string Content(const std::string& path);
/// The files below a folder, sorted, by their paths from it.
Texts FilesIn(const std::string& folder);
void DeleteFolder(const std::string& path);

} // namespace test
