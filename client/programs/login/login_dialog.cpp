#include "client/programs/login/login_dialog.h"

#include "client/programs/common/help.h"
#include "client/programs/common/program.h"
#include "client/programs/login/edition.h"
#include "client/programs/login/exit_codes.h"
#include "client/programs/login/resources/resource_ids.h"
#include "client/shared/login_state.h"
#include "orvex/client_support.h"
#include "orvex/convert.h"
#include "orvex/login.h"
#include "platform/base/memory.h"
#include "platform/base/wait_cursor.h"
#include "platform/base/window_placement.h"

#include <utility>

namespace login {
namespace {

constexpr DWORD kHelpTopic = 4;
constexpr size_t kLongestEntry = 64;
/// Slows guessing down.
constexpr DWORD kPauseAfterManyFailures = 3000;

bool IsRefusal(VEV_STATUS status)
{
    return status == VEV_DV_INVALID_PASSWORD || status == VEV_LOGIN_REFUSED || status == VEV_LOGIN_TOO_MANY_FAILURES;
}

/// Ends with IDOK when the user wants another try.
class RefusalDialog : public base::PlainDialog {
public:
    explicit RefusalDialog(std::string_view user)
        : PlainDialog(programs::Resources(), IDD_REFUSAL), m_isBareName(user.find('@') == user.npos)
    {
    }

private:
    void OnInit() override
    {
        base::CenterOnWindow(Window(), GetWindow(Window(), GW_OWNER));
        SetText(IDC_REFUSAL, programs::Text(IDS_REFUSED) + (m_isBareName ? programs::Text(IDS_TRY_FULL_NAME) : ""));
    }

    bool m_isBareName;
};

} // namespace

LoginDialog::LoginDialog(Options& options) : PlainDialog(programs::Resources(), IDD_LOGIN), m_options(options) {}

void LoginDialog::OnInit()
{
    programs::SetProgramIcon(Window());
    base::CenterOnScreen(Window());
    char version[VEV_VERSION_TEXT_SIZE] = "";
    VevGetClientVersionString(version);
    SetDlgItemTextf(Window(), IDC_VERSION, version);

    LimitText(IDC_USER, kLongestEntry);
    LimitText(IDC_PASSWORD, kLongestEntry);
    SetDlgItemTextA(Window(), IDC_USER, m_options.user.c_str());
    SetDlgItemTextA(Window(), IDC_PASSWORD, m_options.password.c_str());
    base::Wipe(m_options.password.data(), Password::kSize);
    Focus(IDC_USER);
    if (m_options.beginAtOnce) {
        // Windows would show the dialog only after the command has been dealt with.
        ShowWindow(Window(), SW_SHOW);
        RedrawWindow(Window(), nullptr, nullptr, RDW_UPDATENOW | RDW_ALLCHILDREN);
        PostMessageA(Window(), WM_COMMAND, IDOK, 0);
    }
}

void LoginDialog::OnCommand(int id, int)
{
    switch (id) {
    case IDC_HELP_BUTTON:
        return programs::ShowHelp(Window(), kHelpTopic);
    case IDCANCEL:
        programs::CloseHelp(Window());
        return End(kNoLogin);
    case IDOK:
        programs::CloseHelp(Window());
        // Another program may have logged somebody in since the dialog opened.
        if (!client::LoggedInUser().empty())
            return End(kSettled);
        if (base::Trim(Text(IDC_USER)).empty())
            return Focus(IDC_USER);
        // An Enter key held too long after a refusal would use up the workstation's three attempts. Whoever has no
        // password can press the button.
        if (m_wasRefused && !GetWindowTextLengthA(Item(IDC_PASSWORD)) && GetFocus() != Item(IDOK))
            return Focus(IDC_PASSWORD);
        return Attempt();
    }
}

void LoginDialog::Attempt()
{
    UserName user;
    Password password;
    Admission admission;
    if (const VEV_STATUS status = LogIn(user, password, admission)) {
        base::Wipe(password.data(), Password::kSize);
        m_wasRefused = IsRefusal(status);
        return UpdateClientFor(Window(), status) ? End(kNoLogin) : ReportFailure(status, user);
    }
    admission.changePassword = std::exchange(m_options.changePassword, false) || admission.passwordState;
    if (StartSession(Window(), admission, password))
        End(kSettled);
    else
        Focus(IDC_USER);
}

VEV_STATUS LoginDialog::LogIn(UserName& user, Password& password, Admission& admission) const
{
    SetCapture(Window());
    const base::WaitCursor waiting;
    GetDlgItemTextA(Window(), IDC_USER, user.data(), UserName::kSize);
    GetDlgItemTextA(Window(), IDC_PASSWORD, password.data(), Password::kSize);
    char lastLogin[VEV_LAST_LOGIN_SIZE] = "";
    const VEV_STATUS status = VevPcLogin(user.data(), password.c_str(), &admission.passwordState, lastLogin);
    SetText(IDC_PASSWORD, "");
    ReleaseCapture();
    admission.lastLogin = base::Trim(lastLogin);
    return status;
}

void LoginDialog::ReportFailure(VEV_STATUS status, const UserName& user) const
{
    if (!IsRefusal(status)) {
        IDErrorMessageBox(programs::Resources(), Window(), status, IDS_LOGIN_FAILED, IDS_CAPTION, MB_ICONERROR);
        return Focus(IDC_PASSWORD);
    }
    if (status == VEV_LOGIN_TOO_MANY_FAILURES)
        Sleep(kPauseAfterManyFailures);
    if (RefusalDialog(user).Run(Window()) == IDCANCEL)
        End(kSettled);
    else
        Focus(IDC_PASSWORD);
}

} // namespace login
