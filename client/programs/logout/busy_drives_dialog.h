#pragma once

#include "client/programs/logout/open_files.h"

#include <windows.h>

namespace logout {

/// Tells the user that these drives stand in the way, and on request which of their files.
void ShowBusyDrives(HWND owner, const std::vector<BusyDrive>& drives);

} // namespace logout
