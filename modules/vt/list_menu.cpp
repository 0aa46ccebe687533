/*
 * Installs a handler that shows a list's context menu and sends its commands to another window.
 * The handler keeps references to both windows, so they must exist for as long as the list can
 * receive the message.
 */
#include "modules/vt/list_menu.h"

#include "platform/appfw/menu.h"

namespace vt {

void GiveContextMenu(appfw::CListCtrl& list, UINT menu, appfw::CWnd& target)
{
    list.OnMessage(WM_CONTEXTMENU, [&list, menu, &target](const appfw::Message& message) {
        const bool fromKeyboard = message.lParam == -1;
        const POINT point = fromKeyboard ? appfw::Centre(list.ScreenRect()) : message.Point();
        // The clicked row is selected before the items are updated, since their state may depend
        // on it. From the keyboard the selection stays.
        if (!fromKeyboard)
            list.Select(list.HitTest(list.ToClient(point)));

        // The pop-up is part of this menu, which must therefore live until Track returns.
        const appfw::CMenu bar = appfw::CMenu::Load(menu);
        const appfw::CMenu popup = bar.Submenu(0);
        popup.Update(target);
        // Updating goes one level down; menus nested deeper are not reached.
        for (const appfw::MenuItem& item : popup.Items())
            appfw::CMenu(item.submenu).Update(target);
        popup.Track(point, target);
        return 0;
    });
}

} // namespace vt
