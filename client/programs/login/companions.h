// The other programs that login starts. They are named by their full path, so the current folder has no say.
#pragma once

#include "platform/base/handle.h"

#include <string>

namespace login {

constexpr int kNotStarted = -1;

/// The path of a file in login's own folder.
std::string BesideLogin(const char* fileName);

/// Starts a program in its own folder. Nothing is put in front of `commandLine`.
base::KernelHandle StartCompanion(const std::string& path, std::string commandLine);

/// The same, and waits for its exit code, or gives kNotStarted. This thread's windows go on painting meanwhile, but
/// `owner` takes no input.
int RunCompanion(HWND owner, const std::string& path, std::string commandLine);

} // namespace login
