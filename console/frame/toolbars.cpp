/*
 * Builds the three toolbars, each by creating the bar first and then adding its buttons. The admin
 * and browse bars walk the type list, where GetsButtons and the type's own data decide which types
 * get one; the search bar has a fixed button.
 */
#include "console/frame/toolbars.h"

#include "console/resources/resource.h"

namespace console {
namespace {

constexpr SIZE kImageSize{22, 22};

/// Servers have no buttons, nor have the console's own types.
bool GetsButtons(const CTypeItem& type)
{
    // kNoType itself is out, kAllMemberTypes is in.
    return type.typeId > kNoType && type.typeId <= kAllMemberTypes;
}

} // namespace

bool CAdminToolBar::Create(HWND frame, const CTypeList& types)
{
    if (!Toolbar::Create(frame, ID_ADMIN_TOOLBAR, IDS_ADMIN_TOOLBAR, kImageSize))
        return false;
    for (const CTypeItem& type : types) {
        if (type.newCommand && GetsButtons(type))
            AddButton(type.newCommand, type.newButton.Get());
    }
    return true;
}

bool CBrowseToolBar::Create(HWND frame, const CTypeList& types)
{
    // The || stops at the first failure, so Browse All is added only to a bar that exists.
    if (!Toolbar::Create(frame, ID_BROWSE_TOOLBAR, IDS_BROWSE_TOOLBAR, kImageSize) ||
        !AddButton(ID_BROWSE_ALL, appfw::CBitmap::Load(IDB_BROWSE_ALL).Get()))
        return false;
    for (const CTypeItem& type : types) {
        if (type.IsBrowseable() && GetsButtons(type))
            AddButton(type.browseCommand, type.browseButton.Get());
    }
    return true;
}

bool CSearchToolBar::Create(HWND frame)
{
    KeepHorizontal();
    return Toolbar::Create(frame, ID_SEARCH_TOOLBAR, IDS_SEARCH_TOOLBAR, kImageSize) &&
           AddButton(ID_STOP, appfw::CBitmap::Load(IDB_STOP).Get());
}

} // namespace console
