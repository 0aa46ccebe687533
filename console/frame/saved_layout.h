// The size and arrangement of the main window, which the user finds again at the next start.
#pragma once

#include "platform/appfw/frame.h"

namespace console {

void SaveLayout(const appfw::Frame& frame, const appfw::Splitter& splitter);
/// From the frame's OnCreate. What was not saved, or not completely, stays as it is.
void RestoreLayout(appfw::Frame& frame, appfw::Splitter& splitter);

} // namespace console
