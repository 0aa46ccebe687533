#include "client/shell/property_sheets/page.h"

#include "client/shared/help_folder.h"

#include <climits>

namespace shell {

void Page::OnCommand(int id, int notification)
{
    if (!m_userIsEditing || (notification != BN_CLICKED && notification != EN_CHANGE && notification != CBN_SELCHANGE))
        return;
    m_typedField = notification == EN_CHANGE ? id : 0;
    OnEdited();
    PropSheet_Changed(GetParent(Window()), Window());
}

std::optional<LRESULT> Page::OnMessage(UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_NOTIFY:
        return OnNotify(reinterpret_cast<const NMHDR*>(lParam)->code);
    case WM_HELP:
        ShowHelp(static_cast<HWND>(reinterpret_cast<const HELPINFO*>(lParam)->hItemHandle), HELP_WM_HELP);
        return TRUE;
    case WM_CONTEXTMENU:
        ShowHelp(reinterpret_cast<HWND>(wParam), HELP_CONTEXTMENU);
        return TRUE;
    }
    return std::nullopt;
}

std::optional<LRESULT> Page::OnNotify(UINT code)
{
    if (code != PSN_SETACTIVE && code != PSN_KILLACTIVE && code != PSN_APPLY)
        return std::nullopt;
    m_userIsEditing = false;
    LRESULT answer = 0;
    if (code == PSN_SETACTIVE)
        OnEnter();
    else if (code == PSN_KILLACTIVE)
        answer = !OnLeave();
    else if (!OnApply())
        answer = PSNRET_INVALID_NOCHANGEPAGE;
    else {
        ReleaseApplyButton();
        PropSheet_UnChanged(GetParent(Window()), Window());
    }
    m_userIsEditing = true;
    return answer;
}

/// Not every system's sheet takes the focus off the button when it disables that. Whoever goes on typing means the
/// field, and Space must not change a box.
void Page::ReleaseApplyButton() const
{
    constexpr int kApplyButton = 0x3021;
    const HWND sheet = GetParent(Window());
    if (GetFocus() != GetDlgItem(sheet, kApplyButton) || !IsWindowVisible(Window()))
        return;
    const HWND next = m_typedField ? Item(m_typedField) : PropSheet_GetTabControl(sheet);
    SendMessageA(sheet, WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(next), TRUE);
    Send(m_typedField, EM_SETSEL, INT_MAX, INT_MAX);
}

void Page::Warn(const std::string& text, const std::string& caption) const
{
    MessageBoxA(Window(), text.c_str(), caption.c_str(), MB_ICONWARNING);
}

void Page::ShowHelp(HWND control, UINT command) const
{
    constexpr DWORD kFirstControlTopic = 0x20000;
    std::vector<DWORD> topics;
    for (HWND child = GetWindow(Window(), GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (const short id = GetDlgCtrlID(child); id > 0)
            topics.insert(topics.end(), {DWORD(id), kFirstControlTopic + id});
    }
    topics.insert(topics.end(), {0, 0});
    client::CallHelpInFolder(control, m_helpFile, command, reinterpret_cast<ULONG_PTR>(topics.data()));
}

void Sheet::AddPage(const char* templateName, UINT title, DLGPROC procedure,
                    std::unique_ptr<Attachment> attachment) const
{
    PROPSHEETPAGEA description{.dwSize = PROPSHEETPAGEA_V1_SIZE,
                               .dwFlags = PSP_USETITLE | PSP_USECALLBACK | PSP_USEREFPARENT,
                               .hInstance = Resources()};
    description.pszTemplate = templateName;
    description.pszTitle = MAKEINTRESOURCEA(title);
    description.pfnDlgProc = procedure;
    description.lParam = reinterpret_cast<LPARAM>(attachment.get());
    description.pfnCallback = OnPageEvent;
    description.pcRefParent = LiveObject::Count();

    const HPROPSHEETPAGE page = CreatePropertySheetPageA(&description);
    if (!page)
        return;
    attachment.release();
    if (!m_add(page, m_parameter))
        DestroyPropertySheetPage(page);
}

UINT CALLBACK Sheet::OnPageEvent(HWND, UINT event, PROPSHEETPAGEA* page)
{
    if (event == PSPCB_RELEASE)
        std::unique_ptr<Attachment>(reinterpret_cast<Attachment*>(page->lParam)).reset();
    return TRUE;
}

} // namespace shell
