// The changes that login profiles make to the user's environment, recorded so that logout can take them back.
#pragma once

#include <windows.h>

#include <string>

namespace api {

/// Sets a variable for this process and for the user's new programs; one that the user already has is left alone.
/// For "Path", adds the elements of `value` that are missing. False when nothing was done.
bool SetUserEnvironmentVariable(const std::string& name, const std::string& value);

/// Takes back all changes but those that the user has changed since. Returns a Windows error.
LSTATUS TakeBackEnvironmentChanges();
/// The same for this process and its programs alone; the user keeps them.
void ForgetEnvironmentChanges();

/// Whether this process has changed the user's environment.
bool HasChangedEnvironment();

} // namespace api
