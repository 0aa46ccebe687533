// The menu bar that a container and its active object make together. Each only lends its submenus to it.
#pragma once

#include "platform/appfw/menu.h"

namespace console {

/// Inserts the submenus of `own` at a position, and returns their number.
inline int LendSubmenus(const appfw::CMenu& own, HMENU shared, int position)
{
    for (const appfw::MenuItem& item : own.Items())
        InsertMenuA(shared, position++, MF_BYPOSITION | MF_POPUP, reinterpret_cast<UINT_PTR>(item.submenu),
                    item.text.c_str());
    return own.Count();
}

inline void TakeSubmenusBack(const appfw::CMenu& own, HMENU shared)
{
    for (const appfw::MenuItem& item : own.Items()) {
        for (int position = GetMenuItemCount(shared); position-- > 0;) {
            if (GetSubMenu(shared, position) == item.submenu)
                RemoveMenu(shared, position, MF_BYPOSITION);
        }
    }
}

} // namespace console
