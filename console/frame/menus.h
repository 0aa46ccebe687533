// The parts of the menus that depend on the installed modules and on the current item.
#pragma once

#include "console/types/type_list.h"
#include "platform/appfw/menu.h"

namespace console {

/// Appends a Browse command for each type of member.
void AppendBrowseCommands(const appfw::CMenu& menu, const CTypeList& types);

/// Puts the New submenu at the top, unless nothing can be created.
void PrependNewSubmenu(const appfw::CMenu& menu, const CTypeList& types);

/// Replaces what stands above Exit by the New submenu and the commands of a context menu.
void RebuildFirstMenu(const appfw::CMenu& menu, UINT contextMenuId, const CTypeList& types);

} // namespace console
