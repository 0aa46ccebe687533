// Other programs, and this one's environment.
#pragma once

#include "platform/base/handle.h"

#include <optional>
#include <string>
#include <string_view>

namespace base {

/// One argument, quoted so that the started program reads it back unchanged.
std::string QuoteArgument(std::string_view argument);

/// Starts a command line. The handle is empty on failure, whose cause is in GetLastError.
KernelHandle StartProcess(std::string commandLine, int show = SW_SHOWNORMAL, const char* folder = nullptr);

/// The exit code, or nothing when the process still runs after the wait.
std::optional<DWORD> WaitForExit(HANDLE process, DWORD milliseconds = INFINITE);

std::optional<std::string> ReadEnvironment(const char* name);

/// The Windows account under which this thread runs.
std::string WindowsUserName();

} // namespace base
