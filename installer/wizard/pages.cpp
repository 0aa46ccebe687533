#include "installer/wizard/pages.h"

#include "installer/engine/program_manager.h"
#include "installer/engine/registration.h"
#include "installer/engine/removal.h"
#include "installer/resource.h"
#include "installer/wizard/copy_page.h"
#include "installer/wizard/directory_page.h"
#include "installer/wizard/group_page.h"
#include "installer/wizard/install_app.h"
#include "platform/base/system_error.h"

namespace installer {
namespace {

class CReadingPage : public CWorkingPage {
public:
    using CWorkingPage::CWorkingPage;

private:
    bool DoWork() override
    {
        for (const auto read :
             {&InstallProfile::ReadDestinations, &InstallProfile::ReadGroups, &InstallProfile::ReadTargets,
              &InstallProfile::ReadEntries, &InstallProfile::ReadDiskettes}) {
            (m_app.profile.*read)(m_app.profilePath);
            if (!Proceed())
                return false;
        }
        return true;
    }
};

class CConditionsPage : public CWizardPage {
public:
    using CWizardPage::CWizardPage;

    bool ShouldShow() const override { return !m_unmetConditions.empty(); }

private:
    void OnInitDialog() override
    {
        CWizardPage::OnInitDialog();
        Item(IDC_UNMET_CONDITIONS).SetFont(m_app.fonts.Fixed(*this));
        SetItemText(IDC_UNMET_CONDITIONS, m_unmetConditions);
        if (!m_app.ignoreConditions)
            m_followUp = IDD_FAILURE;
    }

    /// The console asks nothing of a computer on which the installer runs.
    const std::string m_unmetConditions;
};

class CRegisteringPage : public CWorkingPage {
public:
    using CWorkingPage::CWorkingPage;

private:
    bool DoWork() override
    {
        RegisterAppPath(m_app.ConsolePath());
        CInstallPath installer = m_app.ConsolePath();
        installer.SetFileName(CInstallPath(base::ModulePath()).GetFileName());
        RegisterUninstall(QuotedIfBlank(installer.Text()) + " /U", m_app.displayName, m_app.displayName);

        const DWORD error = SwapInControlLibrary(m_app.profile);
        return error == ERROR_SUCCESS ||
               ShowMessage(appfw::LoadText(IDS_NO_CONTROL_LIBRARY) + base::SystemErrorText(error),
                           MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2) == IDYES;
    }
};

/// There is nothing left to cancel.
class CLastPage : public CWizardPage {
public:
    using CWizardPage::CWizardPage;

private:
    void OnCancel() override { OnOK(); }
};

class CRemovalWelcomePage : public CWizardPage {
public:
    using CWizardPage::CWizardPage;

private:
    bool ConfirmCancel() override { return true; }
};

class CRemovingPage : public CWorkingPage {
public:
    using CWorkingPage::CWorkingPage;

private:
    bool DoWork() override
    {
        const auto announce = [this](const CInstallPath& file) {
            SetItemText(IDC_REMOVED_FILE, file.Text());
            return Proceed();
        };
        return RemovalRun(m_app.profile, UninstallLog(m_app.logPath), announce, [this] {
            RemoveItems(m_app.profile, m_app.groupName, appfw::PumpPendingMessages);
            m_app.RaiseMainWindow();
        });
    }
};

class CUnregisteringPage : public CWorkingPage {
public:
    using CWorkingPage::CWorkingPage;

private:
    bool DoWork() override
    {
        UnregisterAppPath(m_app.ConsolePath());
        UnregisterUninstall(m_app.displayName);
        return true;
    }
};

} // namespace

std::unique_ptr<CWizardPage> MakePage(CInstallApp& app, PageId id)
{
    switch (id) {
    case IDD_WELCOME:
        return std::make_unique<CWizardPage>(app, id, IDD_READING);
    case IDD_READING:
        return std::make_unique<CReadingPage>(app, id, app.removalMode ? IDD_REMOVING : IDD_CONDITIONS);
    case IDD_CONDITIONS:
        return std::make_unique<CConditionsPage>(app, id, IDD_DIRECTORY);
    case IDD_DIRECTORY:
        return std::make_unique<CDirectoryPage>(app, id, IDD_GROUP);
    case IDD_GROUP:
        return std::make_unique<CGroupPage>(app, id, IDD_COPYING);
    case IDD_COPYING:
        return std::make_unique<CCopyPage>(app, id, IDD_REGISTERING);
    case IDD_REGISTERING:
        return std::make_unique<CRegisteringPage>(app, id, IDD_COMPLETE);
    case IDD_REMOVAL_WELCOME:
        return std::make_unique<CRemovalWelcomePage>(app, id, IDD_READING);
    case IDD_REMOVING:
        return std::make_unique<CRemovingPage>(app, id, IDD_UNREGISTERING);
    case IDD_UNREGISTERING:
        return std::make_unique<CUnregisteringPage>(app, id, IDD_REMOVED);
    default:
        return std::make_unique<CLastPage>(app, id, kEndOfRun);
    }
}

} // namespace installer
