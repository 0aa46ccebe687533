// The hidden window that ends the print sessions when the user goes or leaves them idle.
#pragma once

namespace spooler {

constexpr char kListenerClass[] = "ORXPRN32_LISTEN";

/// From then on the library stays loaded, since nothing can wait for a thread while it is being unloaded.
void StartListener();

} // namespace spooler
