#include "setup/passes/dialogs.h"

#include "orvex/client_common.h"
#include "orvex/setup.h"
#include "platform/base/files.h"
#include "platform/base/system_call.h"
#include "setup/passes/resources/resource_ids.h"

namespace setup {
namespace {

constexpr char kHelpFile[] = "ORXSETUP.HLP>main";
constexpr DWORD kWelcomeTopic = 3;
constexpr DWORD kRestartTopic = 35;

std::string VersionOfSet()
{
    char text[VEV_CLIENT_VERSION_SIZE];
    VersionToString(GetIniVersion(), text);
    return text;
}

class RestartDialog : public PassDialog {
public:
    explicit RestartDialog(HMODULE resources) : PassDialog(resources, IDD_RESTART) {}

private:
    /// From the client that has just been installed: setup's own folder is forgotten by now.
    void ShowHelp() const override
    {
        static const auto winHelp = base::BindSystemCall<decltype(WinHelpA)>("user32.dll", "WinHelpA");
        char folder[MAX_PATH];
        if (DWORD size = sizeof folder; GetOrvexResourcePath(folder, &size))
            winHelp(Window(), base::JoinPath(folder, kHelpFile).c_str(), HELP_CONTEXT, kRestartTopic);
    }
};

} // namespace

void PassDialog::OnInit()
{
    CenterWindowOnScreen(Window());
}

void PassDialog::OnCommand(int id, int notification)
{
    if (id == IDC_PASS_HELP)
        ShowHelp();
    else
        PlainDialog::OnCommand(id, notification);
}

WelcomeDialog::WelcomeDialog(HMODULE resources, bool isPatch, std::function<int(HWND)> proceed)
    : PassDialog(resources, IDD_WELCOME), m_isPatch(isPatch), m_proceed(std::move(proceed))
{
}

void WelcomeDialog::OnInit()
{
    PassDialog::OnInit();
    SetText(IDC_VERSION, VersionOfSet());
    if (m_isPatch)
        SetText(IDC_KIND_OF_SETUP, "Update");
}

void WelcomeDialog::OnCommand(int id, int notification)
{
    // Messages are handled while the old client stops, and a second click must not start it all again.
    if (!IsWindowEnabled(Item(IDOK)))
        return;
    if (id != IDOK)
        return PassDialog::OnCommand(id, notification);
    Enable({IDOK, IDCANCEL, IDC_PASS_HELP}, false);
    End(base::Guarded(IDCANCEL, [&] { return m_proceed(Window()); }));
}

void WelcomeDialog::ShowHelp() const
{
    OrvexHelpContext(Window(), kHelpFile, kWelcomeTopic);
}

StatusDialog::StatusDialog(HMODULE resources, bool isRevisionUpdate)
    : PlainDialog(resources, IDD_STATUS), m_isRevisionUpdate(isRevisionUpdate)
{
}

void StatusDialog::OnInit()
{
    SetText(IDC_VERSION, "Version " + VersionOfSet());
    if (m_isRevisionUpdate)
        SetWindowTextA(Window(), "ORVEX Revupdate");
}

bool AskToRestart(HMODULE resources)
{
    return RestartDialog(resources).Run(nullptr) == IDOK;
}

} // namespace setup
