// The password of the Windows account.
#pragma once

#include "setup/password/secret.h"

#include <optional>

namespace password {

/// Whether it is to follow the network's.
enum class WindowsPassword {
    Kept,
    Changed,
    Unavailable,
};

bool IsTooOldToChangePassword(const OSVERSIONINFOA& version);
/// Whether the workstation logs in to the network with the Windows credentials, so that the passwords must be equal.
bool UsesWindowsLogon();

/// Returns the id of the text that says why it could not be changed.
std::optional<UINT> ChangeWindowsPassword(const Secret& old, const Secret& wanted);

} // namespace password
