#include "console/application/zel_app.h"

#include "console/plugin/settings.h"
#include "console/resources/resource.h"
#include "platform/appfw/dialog.h"
#include "platform/appfw/printer.h"

#include <algorithm>

namespace console {
namespace {

class CZelAboutDlg : public appfw::CDialog {
public:
    CZelAboutDlg() : CDialog(IDD_ABOUT) {}
};

bool RunsOn16BitWindows()
{
    constexpr DWORD kNotWindowsNt = 0x80000000;
    constexpr BYTE kFirst32BitVersion = 4;
    const DWORD version = GetVersion();
    return (version & kNotWindowsNt) && LOBYTE(version) < kFirst32BitVersion;
}

bool IsAskedToRegisterModules()
{
    // The program's own path may well have such a word in it.
    return std::ranges::any_of(appfw::CWinApp::Arguments(), [](const std::string& argument) {
        const auto holds = [&](const char* word) { return argument.find(word) != argument.npos; };
        return holds("/init") || holds("/INIT") || holds("-init") || holds("-INIT");
    });
}

/// False, after a message, when the command line names a file that cannot be opened.
bool AcceptFileArgument()
{
    const std::vector<std::string> arguments = appfw::CWinApp::Arguments();
    const auto file = std::ranges::find_if(
        arguments, [](const std::string& word) { return !word.starts_with('/') && !word.starts_with('-'); });
    if (file == arguments.end() || IsSavedDocument(*file))
        return true;
    appfw::ShowMessage(appfw::FormatText(IDS_NOT_A_DOCUMENT, *file));
    return false;
}

} // namespace

CZelApp::CZelApp()
{
    OnCommand(ID_ABOUT, [] { CZelAboutDlg().DoModal(); });
    OnCommand(ID_FILE_NEW, [this] {
        m_document->OnNewDocument();
        m_document->Refresh();
    });
    OnCommand(ID_PRINT_SETUP, appfw::SetUpPrinter);
}

bool CZelApp::PrepareProcess()
{
    if (!UseInstalledLanguage("App"))
        return false;
    State().SetTitle(appfw::LoadText(IDS_APPLICATION));
    SetProfile(kCompany, kProduct);
    if (RunsOn16BitWindows()) {
        appfw::ShowMessage(IDS_16_BIT_WINDOWS);
        return false;
    }
    if (!m_apartment.emplace()) {
        appfw::ShowMessage(IDS_OLE_FAILED);
        return false;
    }
    return true;
}

bool CZelApp::OpenDocument(int showCommand)
{
    return m_frame.emplace(m_document.emplace()).Open(showCommand);
}

bool CZelApp::InitInstance()
{
    if (!PrepareProcess())
        return false;

    if (IsAskedToRegisterModules()) {
        RegisterDocumentServer();
        RegisterInstalledModules();
        SetExitCode(EXIT_SUCCESS);
        return false;
    }
    if (StartedByOle())
        return OpenDocument(SW_HIDE) && m_server.emplace(*m_frame, *m_document).IsOffered();

    RegisterDocumentServer();
    if (!AcceptFileArgument() || !OpenDocument(ShowCommand()))
        return false;
    m_splash.ShowOver(*m_frame);
    return true;
}

void CZelApp::ExitInstance()
{
    m_server.reset();
    m_frame.reset();
    m_document.reset();
    m_apartment.reset();
}

bool CZelApp::PreTranslateMessage(MSG& message)
{
    m_splash.Notice(message);
    return false;
}

} // namespace console

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int showCommand)
{
    return console::CZelApp().RunProgram(showCommand);
}
