#include "console/frame/menus.h"

#include "console/resources/resource.h"

namespace console {

using appfw::CMenu;

void AppendBrowseCommands(const CMenu& menu, const CTypeList& types)
{
    for (const CTypeItem& type : types) {
        if (type.IsBrowseable() && !type.description.empty())
            menu.Add(type.browseCommand, type.description);
    }
}

void PrependNewSubmenu(const CMenu& menu, const CTypeList& types)
{
    CMenu submenu = CMenu::NewPopup();
    for (const CTypeItem& type : types) {
        if (type.newCommand && type.typeId > kNoType && type.typeId != kAllMemberTypes && !type.description.empty())
            submenu.Add(type.newCommand, type.description + "...");
    }
    if (submenu.Count() > 0) {
        menu.AddSeparator(0);
        menu.AddSubmenu(std::move(submenu), IDS_NEW_SUBMENU, 0);
    }
}

void RebuildFirstMenu(const CMenu& menu, UINT contextMenuId, const CTypeList& types)
{
    while (menu.PositionOf(ID_EXIT) > 0)
        menu.RemoveAt(0);

    int position = 0;
    bool needsSeparator = false;
    const auto separate = [&] {
        if (std::exchange(needsSeparator, false))
            menu.AddSeparator(position++);
    };
    const CMenu context = CMenu::Load(contextMenuId);
    for (const appfw::MenuItem& item : context.Submenu(0).Items()) {
        if (item.command) {
            menu.Add(item.command, item.text, position++);
            needsSeparator = true;
        } else if (item.IsSeparator()) {
            separate();
        }
    }
    separate();
    PrependNewSubmenu(menu, types);
}

} // namespace console
