// The context menu of a list whose commands work on its selected row.
#pragma once

#include "platform/appfw/list_control.h"

namespace vt {

/// Answers the list's WM_CONTEXTMENU with the first pop-up of a menu. The commands are those of `target`.
void GiveContextMenu(appfw::CListCtrl& list, UINT menu, appfw::CWnd& target);

} // namespace vt
