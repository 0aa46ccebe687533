#pragma once

#include "installer/engine/install_profile.h"
#include "installer/wizard/main_window.h"
#include "installer/wizard/wizard_page.h"
#include "platform/appfw/application.h"

namespace installer {

/// Holds what the pages share, and leads from one to the next.
class CInstallApp : public appfw::CWinApp {
public:
    explicit CInstallApp(std::string_view arguments);

    /// Deletes the current page, whose code must not touch it afterwards.
    void GoToPage(PageId id);
    /// After Program Manager has come to the front.
    void RaiseMainWindow() const;
    const CMainWnd& MainWnd() const { return m_mainWindow; }
    /// The installed console program.
    CInstallPath ConsolePath() const { return profile.PathOf(kMainDestination) / m_consoleFileName; }

    const std::string displayName;
    std::string groupName;
    bool removalMode = false;
    bool batchMode = false;
    bool ignoreConditions = false;

    /// In removal mode, the log.
    CInstallPath profilePath;
    CInstallPath sourceDirectory;
    const CInstallPath logPath;
    InstallProfile profile;
    DialogFonts fonts;

private:
    bool InitInstance() override;
    void ExitInstance() override;
    void CancelCurrentPage() const;
    void ReportEscapedException() const;

    const std::string m_consoleFileName;
    /// Whether the last page of a sequence has been reached.
    bool m_completed = false;
    CMainWnd m_mainWindow;
    std::unique_ptr<CWizardPage> m_page;
};

} // namespace installer
