#include "installer/wizard/install_app.h"

#include "installer/engine/command_line.h"
#include "installer/resource.h"
#include "installer/wizard/error_dialog.h"
#include "installer/wizard/pages.h"
#include "platform/appfw/guarded.h"
#include "platform/base/process.h"

namespace installer {
namespace {

CInstallPath OwnProfilePath()
{
    CInstallPath path(base::ModulePath());
    path.SetExtension("ini");
    return path;
}

/// It deletes the installer, which cannot do that while it runs.
void StartCleanUpProgram()
{
    const CInstallPath program = CInstallPath(SpecialFolder::System) / "_trvinst.exe";
    base::StartProcess(QuotedIfBlank(program.Text()) + " /U /PP:" + OwnProfilePath().Text(), SW_SHOW);
}

} // namespace

CInstallApp::CInstallApp(std::string_view arguments)
    : displayName(appfw::LoadText(IDS_DISPLAY_NAME)), groupName(appfw::LoadText(IDS_DEFAULT_GROUP)),
      profilePath(OwnProfilePath()), sourceDirectory(SpecialFolder::Program),
      logPath(CInstallPath(SpecialFolder::Windows) / "myapp.log"), m_consoleFileName(appfw::LoadText(IDS_CONSOLE_FILE))
{
    auto switches = ParseCommandLine(arguments);
    removalMode = switches.contains("U");
    batchMode = switches.contains("B");
    ignoreConditions = switches.contains("I");
    if (const std::string& directory = switches["D"]; !directory.empty()) {
        sourceDirectory = CInstallPath::OfFolder(directory).Canonical();
        profilePath.SetFolder(sourceDirectory.Text());
    }
    if (removalMode)
        profilePath = logPath;
}

bool CInstallApp::InitInstance()
{
    State().SetTitle(appfw::LoadText(IDS_TITLE));
    appfw::SetExceptionReporter([] { static_cast<CInstallApp*>(Program())->ReportEscapedException(); });

    m_mainWindow.OnMessage(WM_CLOSE, [this] {
        CancelCurrentPage();
        return 0;
    });
    // The background has no use for the keyboard.
    m_mainWindow.OnMessage(WM_SETFOCUS, [this] {
        if (m_page)
            SetActiveWindow(appfw::FindModalWindow(*m_page));
    });
    m_mainWindow.OnMessage(WM_DESTROY, [this] { PostQuitMessage(m_completed ? EXIT_SUCCESS : EXIT_FAILURE); });
    if (!m_mainWindow.Create(State().Title(), batchMode ? SW_SHOWMINIMIZED : SW_SHOWMAXIMIZED))
        return false;
    SetMainWindow(m_mainWindow);
    GoToPage(removalMode ? IDD_REMOVAL_WELCOME : IDD_WELCOME);
    return true;
}

void CInstallApp::ExitInstance()
{
    m_page.reset();
    m_mainWindow.Destroy();
    if (removalMode && m_completed)
        StartCleanUpProgram();
}

void CInstallApp::GoToPage(PageId id)
{
    m_page.reset();
    while (id != kEndOfRun) {
        std::unique_ptr<CWizardPage> page = MakePage(*this, id);
        if (page->ShouldShow()) {
            m_completed = id == IDD_COMPLETE || id == IDD_REMOVED;
            if (!page->ShowModeless(m_mainWindow))
                throw CXResourceException();
            m_page = std::move(page);
            return m_page->PaintNow();
        }
        id = page->FollowUp();
    }
    m_mainWindow.Destroy();
}

void CInstallApp::RaiseMainWindow() const
{
    if (batchMode)
        return;
    BringWindowToTop(m_mainWindow);
    m_mainWindow.PaintNow();
}

void CInstallApp::CancelCurrentPage() const
{
    if (!m_page)
        DestroyWindow(m_mainWindow);
    // A page that is disabled is waiting for an answer, and must not go from under its question.
    else if (m_page->IsEnabled())
        m_page->RunCommand(IDCANCEL);
}

void CInstallApp::ReportEscapedException() const
{
    ReportException(m_page ? m_page->Handle() : m_mainWindow.Handle(), IDS_CANNOT_CONTINUE, MakeInstallerException());
}

} // namespace installer
