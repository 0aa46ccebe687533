// usage: logout [/PARENT:window] [/NC]
//
// Logs the workstation's user out, unless files on the network are open.
#include "client/programs/common/status_window.h"
#include "client/programs/logout/busy_drives_dialog.h"
#include "client/programs/logout/edition.h"
#include "client/programs/logout/resources/resource_ids.h"
#include "client/shared/login_state.h"
#include "lib/wire/unended_login.h"
#include "orvex/client_support.h"
#include "orvex/login.h"
#include "orvex/mappings.h"

namespace logout {
namespace {

using programs::Resources;

constexpr DWORD kSecondsToRead = 2;

// Shows the user's name while the logout runs and the outcome afterwards. It keeps its own copy of
// the name.
class LogoutWindow : public programs::StatusWindow {
public:
    explicit LogoutWindow(std::string user) : StatusWindow(IDD_STATUS), m_user(std::move(user)) {}

    void ReportSuccess() const
    {
        char text[256];
        LoadStringf(Resources(), IDS_LOGGED_OUT, text, sizeof text, m_user.c_str());
        SetText(IDC_STATUS, text);
    }

private:
    void OnInit() override
    {
        programs::SetProgramIcon(Window());
        SetDlgItemTextf(Window(), IDC_STATUS, m_user.c_str());
    }

    const std::string m_user;
};

ExitCode LogOut(const std::string& user)
{
    // The window comes before the logout, so that a failure to show it leaves the user logged in.
    LogoutWindow window(user);
    if (!window.Show(nullptr)) {
        IDMessageBox(Resources(), nullptr, IDS_NO_STATUS_WINDOW, IDS_CAPTION, MB_ICONERROR);
        return kNoStatusWindow;
    }
    // When somebody else was quicker, the user is logged out all the same.
    if (const VEV_STATUS status = VevPcLogout(); status != VEV_OK && status != VEV_NOBODY_TO_LOG_OUT) {
        IDErrorMessageBox(Resources(), window.Window(), status, IDS_LOGOUT_FAILED, IDS_CAPTION, MB_ICONERROR);
        return kFailed;
    }
    window.ReportSuccess();
    // Keeps the success text on screen for a while before the window goes out of scope.
    window.AwaitDismissal(kSecondsToRead);
    return kDone;
}

// The checks run from the outside in: whether logout may run here, open files, a user to log out,
// and last the question. Each can end the run with its own exit code, and nothing is logged out
// before LogOut.
int Run()
{
    if (const auto refusal = RefuseToRun())
        return *refusal;
    const Options options = ReadOptions();

    // One count over all drives comes first, so that the search drive by drive is made only when
    // something is open. Logout is held up only if that search yields a drive to show.
    if (VevGetOpenFileCount(VEV_ALL_DRIVES)) {
        if (const std::vector<BusyDrive> drives = FindBusyDrives(); !drives.empty()) {
            ShowBusyDrives(options.parent, drives);
            return kFilesOpen;
        }
    }
    // Fetched before the logout, since the success text still needs the name afterwards.
    const std::string user = client::LoggedInUser();
    if (user.empty()) {
        wire::EndLostLogin();
        IDMessageBox(Resources(), options.parent, IDS_NOBODY_LOGGED_IN, IDS_CAPTION, MB_ICONERROR);
        return kNobodyLoggedIn;
    }
    // The /NC switch clears `confirm` and skips the question. Any answer but Yes leaves the user
    // logged in.
    if (options.confirm &&
        IDMessageBox(Resources(), nullptr, IDS_QUESTION, IDS_CAPTION, MB_ICONQUESTION | MB_YESNO) != IDYES)
        return kDeclined;
    return LogOut(user);
}

} // namespace
} // namespace logout

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    // Run takes its dialogs and texts from the resource library named here.
    return programs::RunProgram("LOGOUTR.DLL", logout::Run);
}
