// A hidden window that logs the network user out when the Windows user changes, unless Windows made that login and
// will therefore end it too.
#pragma once

namespace provider {

/// The machine has one such window, in the first process that loads the provider.
void StartUserWatch();
void StopUserWatch();

void NoteLogonThroughWindows();
/// Logs the network user out. A refusal is remembered: the next Windows user must not go on with this login.
void EndLogin();
/// Repeats a logout that was refused. False when it is refused again.
bool EndOwedLogin();

/// Whether a logout is owed, so that the home directory and the policy are not the Windows user's. Profiles do without
/// the watch and its window, so it gives them the answer.
inline bool (*g_isLogoutOwed)() = [] { return false; };

} // namespace provider
