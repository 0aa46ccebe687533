#include "installer/wizard/wizard_page.h"

#include "installer/resource.h"
#include "installer/wizard/error_dialog.h"
#include "installer/wizard/install_app.h"

namespace installer {
namespace {

constexpr UINT kWorkMessage = WM_USER + 201;

} // namespace

CWizardPage::CWizardPage(CInstallApp& app, PageId id, PageId followUp)
    : CSetupDialog(id), m_app(app), m_followUp(followUp)
{
    OnMessage(kWorkMessage, &CWizardPage::StartWork);
    OnMessage(WM_ACTIVATEAPP, [this] {
        m_app.MainWnd().RealizePaletteIn(*this);
        m_app.MainWnd().Invalidate(false);
    });
}

void CWizardPage::OnInitDialog()
{
    SetFontEverywhere(m_app.fonts.Normal(*this));
    Item(IDC_HEADING).SetFont(m_app.fonts.Bold(*this));
    PlaceWindow();
    if (m_app.batchMode)
        ShrinkToNothing();
    Post(kWorkMessage);
}

void CWizardPage::PlaceWindow()
{
    PositionWindow(*this, {1, 2}, {1, 2});
}

LRESULT CWizardPage::StartWork()
{
    if (const PageId next = ReportingFailure(&CWizardPage::Work); next != kWait)
        m_app.GoToPage(next);
    else if (m_app.batchMode)
        OnOK();
    return 0;
}

void CWizardPage::OnOK()
{
    if (const PageId next = ReportingFailure(&CWizardPage::Continue); next != kWait)
        m_app.GoToPage(next);
}

void CWizardPage::OnCancel()
{
    if (ConfirmCancel())
        m_app.GoToPage(IDD_FAILURE);
}

bool CWizardPage::ConfirmCancel()
{
    return ShowMessage(IDS_CONFIRM_CANCEL, MB_YESNO | MB_ICONQUESTION) == IDYES;
}

int CWizardPage::ShowMessage(const appfw::Text& text, UINT style) const
{
    return MessageBoxA(*this, text.c_str(), OwningModule().Title().c_str(), style);
}

PageId CWizardPage::ReportingFailure(PageId (CWizardPage::*step)())
{
    try {
        return (this->*step)();
    } catch (...) {
        ReportException(*this, IDS_CANNOT_CONTINUE, MakeInstallerException());
        return IDD_FAILURE;
    }
}

PageId CWorkingPage::Work()
{
    return DoWork() && Proceed() ? m_followUp : IDD_FAILURE;
}

bool CWorkingPage::Proceed()
{
    return appfw::PumpPendingMessages() && !(std::exchange(m_cancelRequested, false) && ConfirmCancel());
}

} // namespace installer
