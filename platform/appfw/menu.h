// Menu bars and pop-up menus.
#pragma once

#include "platform/appfw/command_target.h"
#include "platform/appfw/texts.h"

#include <vector>

namespace appfw {

struct MenuItem {
    /// 0 for a separator and for a submenu.
    UINT command = 0;
    std::string text;
    HMENU submenu = nullptr;

    bool IsSeparator() const { return command == 0 && !submenu; }
};

/// Made from a handle it only acts on the menu; from Load and NewPopup it also owns it. Positions count from 0.
class CMenu {
public:
    static constexpr int kEnd = -1;

    CMenu() = default;
    explicit CMenu(HMENU menu) : m_menu(menu) {}
    /// Tests false, and has no items, when there is no such resource.
    static CMenu Load(UINT id, const Module& module = ThisModule());
    static CMenu NewPopup();

    HMENU Get() const { return m_menu; }
    explicit operator bool() const { return m_menu; }
    /// For a menu that a window takes over.
    HMENU Release();

    int Count() const;
    std::vector<MenuItem> Items() const;
    /// It lives as long as this menu does.
    CMenu Submenu(int position) const { return CMenu(GetSubMenu(m_menu, position)); }
    /// Among this menu's own items; -1 when it is not there.
    int PositionOf(UINT command) const;

    void Add(UINT command, const Text& text, int position = kEnd) const;
    void AddSeparator(int position = kEnd) const;
    void AddSubmenu(CMenu submenu, const Text& text, int position = kEnd) const;
    /// Destroys a submenu with its item.
    void RemoveAt(int position) const { DeleteMenu(m_menu, position, MF_BYPOSITION); }
    void Enable(UINT command, bool enable = true) const;

    /// Enables and checks the items as `target` says. Commands that it does not know are disabled.
    void Update(CommandTarget& target) const;
    /// Shows a pop-up menu, whose choice reaches `owner` as a command.
    void Track(POINT screen, HWND owner) const;

private:
    static CMenu Owning(HMENU menu);

    HMENU m_menu = nullptr;
    base::MenuHandle m_owned;
};

} // namespace appfw
