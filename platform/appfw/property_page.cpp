#include "platform/appfw/property_sheet.h"

#include "platform/appfw/guarded.h"

namespace appfw {

PROPSHEETPAGEA CPropertyPage::Describe()
{
    PROPSHEETPAGEA page{};
    page.dwSize = PROPSHEETPAGEA_V1_SIZE;
    page.dwFlags = PSP_HASHELP | (m_title.empty() ? 0 : PSP_USETITLE);
    page.hInstance = OwningModule().Holding(RT_DIALOG, TemplateId());
    page.pszTemplate = MAKEINTRESOURCEA(TemplateId());
    page.pszTitle = m_title.c_str();
    page.pfnDlgProc = PageProcedure;
    page.lParam = reinterpret_cast<LPARAM>(this);
    return page;
}

INT_PTR CALLBACK CPropertyPage::PageProcedure(HWND window, UINT id, WPARAM, LPARAM lParam)
{
    if (id != WM_INITDIALOG)
        return FALSE;
    auto& page = *reinterpret_cast<CPropertyPage*>(reinterpret_cast<const PROPSHEETPAGEA*>(lParam)->lParam);
    // The start page is made before the call that makes the sheet returns.
    if (!page.m_sheet->Handle())
        page.m_sheet->Adopt(GetParent(window));
    page.Attach(window);
    page.m_modified = page.m_broken = false;
    return page.Initialise();
}

void CPropertyPage::OnInitFailed()
{
    // What the page shows is not the object's state, so it must never be applied.
    m_broken = true;
    for (HWND control = GetTopWindow(*this); control; control = GetWindow(control, GW_HWNDNEXT))
        EnableWindow(control, FALSE);
}

void CPropertyPage::SetModified(bool modified)
{
    m_modified = modified;
    if (Handle())
        m_sheet->Send(modified ? PSM_CHANGED : PSM_UNCHANGED, reinterpret_cast<WPARAM>(Handle()));
}

void CPropertyPage::ModifiedBy(std::initializer_list<UINT> ids)
{
    const auto mark = [this] { SetModified(); };
    for (const UINT id : ids) {
        OnClick(id, mark);
        OnChange(id, mark);
        OnSelect(id, mark);
    }
}

void CPropertyPage::CancelToClose() const
{
    m_sheet->Send(PSM_CANCELTOCLOSE);
}

const DWORD* CPropertyPage::GetHelpIds() const
{
    return m_sheet ? m_sheet->GetHelpIds() : nullptr;
}

bool CPropertyPage::OnApply()
{
    OnOK();
    return true;
}

bool CPropertyPage::Apply(bool closing)
{
    if (!m_broken && !ReportingFailure(false, [this] { return OnApply(); }))
        return false;
    SetModified(false);
    if (closing)
        m_sheet->m_outcome = IDOK;
    return true;
}

bool CPropertyPage::Finish()
{
    if (m_broken || !ReportingFailure(false, [this] { return ReadControls() && OnWizardFinish(); }))
        return false;
    m_sheet->m_outcome = kWizardFinished;
    return true;
}

Reply CPropertyPage::AnswerSheet(const PSHNOTIFY& notice)
{
    switch (notice.hdr.code) {
    case PSN_SETACTIVE:
        m_sheet->SetUsualWizardButtons(*this);
        return m_broken || OnSetActive() ? 0 : -1;
    case PSN_KILLACTIVE:
        return !m_broken && !ReportingFailure(false, [this] { return OnKillActive(); });
    case PSN_APPLY:
        return Apply(notice.lParam) ? PSNRET_NOERROR : PSNRET_INVALID;
    case PSN_RESET:
        m_sheet->m_outcome = IDCANCEL;
        OnCancel();
        return 0;
    case PSN_WIZBACK:
        return ReportingFailure(kStayOnPage, [this] { return OnWizardBack(); });
    case PSN_WIZNEXT:
        return ReportingFailure(kStayOnPage,
                                [this] { return !m_broken && ReadControls() ? OnWizardNext() : kStayOnPage; });
    case PSN_WIZFINISH:
        return !Finish();
    case PSN_HELP:
        ShowHelp();
        return 0;
    default:
        return std::nullopt;
    }
}

LRESULT CPropertyPage::Default(const Message& message)
{
    if (message.id == WM_NOTIFY) {
        if (const Reply reply = AnswerSheet(message.Record<PSHNOTIFY>()))
            return *reply;
    }
    // A multi-line edit sends Enter and Escape to its parent, but they are meant for the sheet.
    if (message.id == WM_COMMAND && (message.wParam == IDOK || message.wParam == IDCANCEL))
        return m_sheet->Post(WM_COMMAND, message.wParam);
    // So it does with Tab, where the page knows only its own controls.
    if (message.id == WM_NEXTDLGCTL)
        return m_sheet->Send(WM_NEXTDLGCTL, message.wParam, message.lParam);
    return CDialog::Default(message);
}

} // namespace appfw
