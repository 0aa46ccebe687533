// A hidden window that logs the network user out when the Windows user changes, unless Windows made that login and
// will therefore end it too.
#pragma once

namespace provider {

/// The machine has one such window, in the first process that loads the provider.
void StartUserWatch();
void StopUserWatch();

void SetLoggedOnThroughWindows(bool loggedOn);

} // namespace provider
