// How a drive looks in the list: its letter, its service, and below that its path if it has one.
#pragma once

#include "client/programs/logout/open_files.h"

#include <windows.h>

namespace logout {

UINT DriveLineHeight(HWND list, const BusyDrive& drive);
void DrawDriveLine(const DRAWITEMSTRUCT& item, const BusyDrive& drive);

} // namespace logout
