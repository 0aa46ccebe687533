#include "platform/appfw/menu.h"

#include <algorithm>

namespace appfw {
namespace {

void ApplyState(HMENU menu, int position, const CommandState& state)
{
    MENUITEMINFOA item{.cbSize = sizeof item, .fMask = MIIM_STATE | MIIM_FTYPE};
    GetMenuItemInfoA(menu, position, TRUE, &item);
    item.fState = (item.fState & ~MFS_GRAYED) | (state.enabled ? 0 : MFS_GRAYED);
    if (state.checked) {
        item.fState = (item.fState & ~MFS_CHECKED) | (*state.checked ? MFS_CHECKED : 0);
        item.fType = (item.fType & ~MFT_RADIOCHECK) | (state.radio ? MFT_RADIOCHECK : 0);
    }
    if (state.text) {
        item.fMask |= MIIM_STRING;
        item.dwTypeData = const_cast<char*>(state.text->c_str());
    }
    SetMenuItemInfoA(menu, position, TRUE, &item);
}

} // namespace

CMenu CMenu::Owning(HMENU handle)
{
    CMenu menu(handle);
    menu.m_owned.Reset(handle);
    return menu;
}

CMenu CMenu::Load(UINT id, const Module& module)
{
    return Owning(LoadMenuA(module.Holding(RT_MENU, id), MAKEINTRESOURCEA(id)));
}

CMenu CMenu::NewPopup()
{
    return Owning(CreatePopupMenu());
}

HMENU CMenu::Release()
{
    m_owned.Release();
    return m_menu;
}

int CMenu::Count() const
{
    return std::max(GetMenuItemCount(m_menu), 0);
}

std::vector<MenuItem> CMenu::Items() const
{
    std::vector<MenuItem> items(Count());
    for (int position = 0; MenuItem & item : items) {
        item.submenu = GetSubMenu(m_menu, position);
        item.command = item.submenu ? 0 : GetMenuItemID(m_menu, position);
        item.text.resize(GetMenuStringA(m_menu, position, nullptr, 0, MF_BYPOSITION));
        GetMenuStringA(m_menu, position, item.text.data(), item.text.size() + 1, MF_BYPOSITION);
        ++position;
    }
    return items;
}

int CMenu::PositionOf(UINT command) const
{
    for (int position = 0, count = Count(); position < count; ++position) {
        if (GetMenuItemID(m_menu, position) == command)
            return position;
    }
    return -1;
}

void CMenu::Add(UINT command, const Text& text, int position) const
{
    InsertMenuA(m_menu, position, MF_BYPOSITION | MF_STRING, command, text.c_str());
}

void CMenu::AddSeparator(int position) const
{
    InsertMenuA(m_menu, position, MF_BYPOSITION | MF_SEPARATOR, 0, nullptr);
}

void CMenu::AddSubmenu(CMenu submenu, const Text& text, int position) const
{
    if (InsertMenuA(m_menu, position, MF_BYPOSITION | MF_POPUP, reinterpret_cast<UINT_PTR>(submenu.Get()),
                    text.c_str()))
        submenu.Release();
}

void CMenu::Enable(UINT command, bool enable) const
{
    EnableMenuItem(m_menu, command, enable ? MF_ENABLED : MF_GRAYED);
}

void CMenu::Update(CommandTarget& target) const
{
    for (int position = 0; const MenuItem& item : Items()) {
        if (item.command) {
            CommandState state{item.command};
            if (!target.QueryCommand(state))
                state.enabled = false;
            ApplyState(m_menu, position, state);
        }
        ++position;
    }
}

void CMenu::Track(POINT screen, HWND owner) const
{
    if (m_menu)
        TrackPopupMenu(m_menu, TPM_RIGHTBUTTON, screen.x, screen.y, 0, owner, nullptr);
}

} // namespace appfw
