// Where the update of the Windows 95 client works.
#pragma once

#include <windows.h>

#include <string>

namespace update {

constexpr char kResourceLibrary[] = "REVUPRES.DLL";

/// With its backslash.
inline std::string WindowsDrive()
{
    char folder[MAX_PATH] = "C";
    GetWindowsDirectoryA(folder, sizeof folder);
    return std::string(1, folder[0]) + ":\\";
}

/// By its short name, which the 16-bit libraries can use.
inline std::string ClientFolder()
{
    return WindowsDrive() + "PROGRA~1\\TOLMAR32";
}

/// Where the new client waits until the old one is gone.
inline std::string TemporaryFolder()
{
    return WindowsDrive() + "progra~1\\tolmar32\\xxxxxxxx";
}

} // namespace update
