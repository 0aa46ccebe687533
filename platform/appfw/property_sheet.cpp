#include "platform/appfw/property_sheet.h"

#include "platform/appfw/guarded.h"
#include "platform/base/focus.h"

#include <algorithm>

namespace appfw {
namespace {

/// The start of a template in the extended format, for which Windows declares no type.
struct ExtendedTemplateHead {
    WORD version;
    WORD signature;
    DWORD helpId;
    DWORD extendedStyle;
    DWORD style;
};

constexpr WORD kExtendedSignature = 0xFFFF;

/// Keeps the sheet hidden until it has been initialised and placed.
int CALLBACK StartHidden(HWND, UINT event, LPARAM dialogTemplate)
{
    if (event != PSCB_PRECREATE)
        return 0;
    if (auto* extended = reinterpret_cast<ExtendedTemplateHead*>(dialogTemplate);
        extended->signature == kExtendedSignature)
        extended->style &= ~WS_VISIBLE;
    else
        reinterpret_cast<DLGTEMPLATE*>(dialogTemplate)->style &= ~WS_VISIBLE;
    return 0;
}

// Of a wizard.
constexpr int kNextButton = 0x3024;
constexpr int kFinishButton = 0x3025;

bool MayEndSheet(UINT message)
{
    return message == WM_COMMAND || message == WM_CLOSE || message == WM_SYSCOMMAND || message == PSM_PRESSBUTTON;
}

bool MayPressOrTurn(UINT message)
{
    // Space presses a button when it is let go.
    return message == WM_KEYDOWN || message == WM_KEYUP || message == WM_SYSCHAR || message == WM_LBUTTONUP;
}

bool TakesKeys(HWND window)
{
    return IsWindowVisible(window) && IsWindowEnabled(window);
}

/// Enter presses it while it has the focus, whichever button is the default.
bool IsPushButton(HWND window)
{
    return SendMessageA(window, WM_GETDLGCODE, 0, 0) & (DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON);
}

/// The sheet moves the frame only among its own buttons, and not whenever the focus moves.
BOOL CALLBACK FrameDefaultButton(HWND button, LPARAM chosen)
{
    const bool isDefault = button == reinterpret_cast<HWND>(chosen);
    if (SendMessageA(button, WM_GETDLGCODE, 0, 0) & (isDefault ? DLGC_UNDEFPUSHBUTTON : DLGC_DEFPUSHBUTTON))
        SendMessageA(button, BM_SETSTYLE, isDefault ? BS_DEFPUSHBUTTON : BS_PUSHBUTTON, TRUE);
    return TRUE;
}

/// Not every system's sheet takes the focus off a page that it hides, or off Apply when it disables that. `former` had
/// it last, push buttons aside.
void RescueFocus(const CPropertySheet& sheet, HWND former, bool bySpace)
{
    const CPropertyPage* const page = sheet.ActivePage();
    const HWND lost = GetFocus();
    if (!page || GetActiveWindow() != sheet || TakesKeys(lost))
        return;
    const auto focusOn = [&](HWND next) { sheet.Send(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(next), TRUE); };
    // There Enter means OK, and other keys nothing. Elsewhere than in a line of text, a key after Apply could change
    // what was not meant: Enter would break a profile's line, or remove a list's member. A wizard shows no tabs.
    const auto tabs = reinterpret_cast<HWND>(sheet.Send(PSM_GETTABCONTROL));
    const bool hasTabs = TakesKeys(tabs);
    const bool isLine = CWnd(former).IsOfClass(WC_EDITA) && !(GetWindowLongA(former, GWL_STYLE) & ES_WANTRETURN);
    if (TakesKeys(former) && (!hasTabs || (!bySpace && isLine))) {
        // Whoever has pressed Apply goes on typing, and must not replace a text that has just been selected.
        DWORD end = 0;
        SendMessageA(former, EM_GETSEL, 0, reinterpret_cast<LPARAM>(&end));
        focusOn(former);
        SendMessageA(former, EM_SETSEL, end, end);
        return;
    }
    const bool isPageTurned = lost && !IsWindowVisible(lost);
    const HWND first =
        (isPageTurned || !hasTabs) && page->IsEnabled() ? GetNextDlgTabItem(*page, nullptr, FALSE) : nullptr;
    // Enter would press a button of the page, and is meant for OK or Next.
    const HWND places[] = {IsPushButton(first) ? nullptr : first, tabs, GetDlgItem(sheet, kNextButton),
                           GetDlgItem(sheet, kFinishButton), GetDlgItem(sheet, IDCANCEL)};
    if (const auto place = std::ranges::find_if(places, TakesKeys); place != std::end(places))
        focusOn(*place);
}

} // namespace

CPropertySheet::CPropertySheet(const Text& title, Module& module) : ModalWindow(module), m_title(title.str())
{
    OnCommand(ID_HELP, [this] {
        if (CPropertyPage* page = ActivePage())
            page->ShowHelp();
    });
}

int CPropertySheet::IndexOf(const CPropertyPage* page) const
{
    const auto found = std::ranges::find(m_pages, page);
    return found == m_pages.end() ? -1 : found - m_pages.begin();
}

void CPropertySheet::AddPage(CPropertyPage& page)
{
    page.m_sheet = this;
    m_pages.push_back(&page);
    if (Handle()) {
        const PROPSHEETPAGEA description = page.Describe();
        Send(PSM_ADDPAGE, 0, CreatePropertySheetPageA(&description));
    }
}

void CPropertySheet::RemovePage(CPropertyPage& page)
{
    const int index = IndexOf(&page);
    if (index < 0)
        return;
    Send(PSM_REMOVEPAGE, index);
    m_pages.erase(m_pages.begin() + index);
}

void CPropertySheet::RemoveAllPages()
{
    while (!m_pages.empty())
        RemovePage(*m_pages.back());
}

void CPropertySheet::SetActivePage(CPropertyPage& page)
{
    if (Handle())
        Send(PSM_SETCURSEL, IndexOf(&page));
    else
        m_startPage = &page;
}

CPropertyPage* CPropertySheet::ActivePage() const
{
    return dynamic_cast<CPropertyPage*>(FromHandle(reinterpret_cast<HWND>(Send(PSM_GETCURRENTPAGEHWND))));
}

void CPropertySheet::SetTitle(const Text& title)
{
    m_title = title.str();
    Send(PSM_SETTITLEA, 0, m_title.c_str());
}

void CPropertySheet::SetWizardButtons(DWORD buttons) const
{
    Send(PSM_SETWIZBUTTONS, 0, buttons);
    // Otherwise Enter would mean Back or Cancel until there is a way on.
    if (!(buttons & (PSWIZB_NEXT | PSWIZB_FINISH)))
        Send(DM_SETDEFID, kNextButton);
}

void CPropertySheet::SetUsualWizardButtons(const CPropertyPage& page) const
{
    if (IsWizard())
        SetWizardButtons((&page == m_pages.front() ? 0 : PSWIZB_BACK) |
                         (&page == m_pages.back() ? PSWIZB_FINISH : PSWIZB_NEXT));
}

bool CPropertySheet::CreateModeless(HWND owner)
{
    if (m_pages.empty())
        return false;
    RegisterCommonControls();
    std::vector<HPROPSHEETPAGE> pages;
    for (CPropertyPage* page : m_pages) {
        const PROPSHEETPAGEA description = page->Describe();
        pages.push_back(CreatePropertySheetPageA(&description));
    }

    PROPSHEETHEADERA header{};
    header.dwSize = PROPSHEETHEADERA_V1_SIZE;
    header.dwFlags = m_flags | PSH_MODELESS | PSH_USECALLBACK;
    header.hwndParent = owner;
    header.hInstance = OwningModule().Binary();
    header.pszCaption = m_title.c_str();
    header.nPages = pages.size();
    header.nStartPage = std::max(IndexOf(m_startPage), 0);
    header.phpage = pages.data();
    header.pfnCallback = StartHidden;

    m_outcome = IDCANCEL;
    const INT_PTR window = PropertySheetA(&header);
    if (!Handle()) {
        // The start page could not be made.
        if (window != -1)
            DestroyWindow(reinterpret_cast<HWND>(window));
        return false;
    }
    base::KeepArrowKeysAmongLikes(*this);
    CentreWindow();
    return ReportingFailure(false, [this] {
        OnInitDialog();
        return true;
    });
}

LRESULT CPropertySheet::Default(const Message& message)
{
    const LRESULT result = CWnd::Default(message);
    // A modeless sheet says that it is over by having no current page.
    if (MayEndSheet(message.id) && IsVisible() && !Send(PSM_GETCURRENTPAGEHWND))
        EndModal(m_outcome);
    return result;
}

void CPropertySheet::ChooseDefaultButton()
{
    const CPropertyPage* const page = ActivePage();
    if (!page)
        return;
    const HWND focus = GetFocus();
    // A push button that Tab has reached is framed, and pressed itself. One that was only clicked leaves Enter to OK.
    const bool isFramed = SendMessageA(focus, WM_GETDLGCODE, 0, 0) & DLGC_DEFPUSHBUTTON;
    HWND chosen = nullptr;
    for (const auto& [control, button] : page->m_enterPresses) {
        const HWND window = page->Item(control);
        if ((focus == window || IsChild(window, focus)) && page->Item(button).IsEnabled())
            chosen = page->Item(button);
    }
    if (chosen != m_pageDefault)
        Send(DM_SETDEFID, chosen ? GetDlgCtrlID(chosen) : IDOK);
    m_pageDefault = chosen;
    const HWND usual = chosen ? chosen : GetDlgItem(*this, LOWORD(Send(DM_GETDEFID)));
    EnumChildWindows(*this, FrameDefaultButton, reinterpret_cast<LPARAM>(isFramed ? focus : usual));
}

bool CPropertySheet::PreTranslateMessage(MSG& message)
{
    if (MayPressOrTurn(message.message))
        ChooseDefaultButton();
    // Enter after Apply is meant for OK.
    if (const HWND focus = GetFocus(); IsChild(*this, focus) && !IsPushButton(focus))
        m_lastFocus = focus;
    // A multi-line edit wants every key, but has no use for this one.
    if (message.message == WM_KEYDOWN && message.wParam == VK_TAB && GetKeyState(VK_CONTROL) < 0 && !IsWizard())
        message.hwnd = reinterpret_cast<HWND>(Send(PSM_GETTABCONTROL));
    // A page's keys work wherever in the sheet the focus is.
    CPropertyPage* const page = message.message == WM_KEYDOWN ? ActivePage() : nullptr;
    if (page && !IsChild(*page, message.hwnd) && page->PreTranslateMessage(message))
        return true;
    // For Ctrl+Tab the sheet would turn a wizard's page, past what Next checks and keeps.
    const bool handled = CWnd::PreTranslateMessage(message) ||
                         (IsWizard() ? IsDialogMessageA(*this, &message) : Send(PSM_ISDIALOGMESSAGE, 0, &message));
    if (handled && MayPressOrTurn(message.message)) {
        RescueFocus(*this, m_lastFocus, message.message == WM_KEYUP && message.wParam == VK_SPACE);
        ChooseDefaultButton();
    }
    return handled;
}

} // namespace appfw
