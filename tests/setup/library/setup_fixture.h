// A machine without a client, an install set in C:\Set, and a freshly loaded setup library.
#pragma once

#include "orvex/setup.h"
#include "platform/base/library.h"
#include "platform/base/registry.h"
#include "setup/library/resources/resource_ids.h"
#include "tests/support/lab_test.h"
#include "tests/support/staged_files.h"
#include "tests/support/window_driver.h"

/// An export of the fixture's copy of the library, which keeps settings of its own for as long as it is loaded.
#define SETUP(function) base::FindExport<decltype(function)>(library.Get(), #function)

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

class SetupTest : public LabTest {
protected:
    SetupTest();

    /// As a new process would have it.
    void ReloadLibrary();
    static void WriteSetupIni(const std::string& sections);
    static void MakeServer(const char* revision);

    /// Runs an export that shows dialogs while `user` works them, and returns its result.
    static int Interact(const std::function<int()>& call, const std::function<void()>& user);

    base::Library library;
};

} // namespace test
