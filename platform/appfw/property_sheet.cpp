#include "platform/appfw/property_sheet.h"

#include "platform/appfw/guarded.h"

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

bool MayEndSheet(UINT message)
{
    return message == WM_COMMAND || message == WM_CLOSE || message == WM_SYSCOMMAND || message == PSM_PRESSBUTTON;
}

bool MayPressOrTurn(UINT message)
{
    return message == WM_KEYDOWN || message == WM_SYSCHAR || message == WM_LBUTTONUP;
}

/// Not every system's sheet takes the focus off a page that it hides, or off Apply when it disables that.
void RescueFocus(const CPropertySheet& sheet)
{
    const CPropertyPage* const page = sheet.ActivePage();
    const HWND focus = GetFocus();
    if (!page || GetActiveWindow() != sheet || (IsWindowVisible(focus) && IsWindowEnabled(focus)))
        return;
    const HWND first = page->IsEnabled() ? GetNextDlgTabItem(*page, nullptr, FALSE) : nullptr;
    const HWND next = first && IsWindowEnabled(first) ? first : GetDlgItem(sheet, IDCANCEL);
    sheet.Send(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(next), TRUE);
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

bool CPropertySheet::PreTranslateMessage(MSG& message)
{
    // A page's keys work wherever in the sheet the focus is.
    CPropertyPage* const page = message.message == WM_KEYDOWN ? ActivePage() : nullptr;
    if (page && !IsChild(*page, message.hwnd) && page->PreTranslateMessage(message))
        return true;
    const bool handled = CWnd::PreTranslateMessage(message) || Send(PSM_ISDIALOGMESSAGE, 0, &message);
    if (handled && MayPressOrTurn(message.message))
        RescueFocus(*this);
    return handled;
}

} // namespace appfw
