#pragma once

#include "installer/wizard/setup_dialog.h"

namespace installer {

class CInstallApp;

/// The id of a page's dialog.
using PageId = int;
constexpr PageId kEndOfRun = -1;

/// A page that waits for the user, or in batch mode continues by itself.
class CWizardPage : public CSetupDialog {
public:
    CWizardPage(CInstallApp& app, PageId id, PageId followUp);

    virtual bool ShouldShow() const { return true; }
    PageId FollowUp() const { return m_followUp; }

protected:
    /// From Work: the page stays.
    static constexpr PageId kWait = 0;

    void OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;

    virtual void PlaceWindow();
    /// Runs once the page is shown, and says where to go. What it throws is reported, and fails the run.
    virtual PageId Work() { return kWait; }
    /// Continue was pressed. As for Work.
    virtual PageId Continue() { return m_followUp; }
    virtual bool ConfirmCancel();

    /// A message box over this page, whichever window is active.
    int ShowMessage(const appfw::Text& text, UINT style) const;

    CInstallApp& m_app;
    PageId m_followUp;

private:
    PageId ReportingFailure(PageId (CWizardPage::*step)());
    LRESULT StartWork();
};

/// A page that moves on by itself. Its work dispatches messages, so no button may end the page meanwhile: Cancel is
/// only noted, for the work to ask about.
class CWorkingPage : public CWizardPage {
public:
    using CWizardPage::CWizardPage;

protected:
    /// False when it was cancelled.
    virtual bool DoWork() = 0;
    /// Keeps the windows alive. False when the user has cancelled, and confirmed it.
    bool Proceed();

private:
    PageId Work() final;
    void OnOK() final {}
    void OnCancel() final { m_cancelRequested = true; }

    bool m_cancelRequested = false;
};

} // namespace installer
