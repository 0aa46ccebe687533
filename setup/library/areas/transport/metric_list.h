// The drop-down list of routing metrics.
#pragma once

#include <windows.h>

namespace setup {

/// How kAutomatic is shown.
constexpr char kAutomaticText[] = "Auto";

/// Fills the list and selects the metric, which is added if it is not one of the usual ones.
void ShowMetric(HWND list, DWORD metric);
DWORD SelectedMetric(HWND list);

} // namespace setup
