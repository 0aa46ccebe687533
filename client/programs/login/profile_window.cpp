/*
 * Runs the user's profile behind a window that lists its messages. RunProfile sets the order: show
 * the window, disable the owner, process the profile, report new mail, wait for dismissal. During
 * processing two static callbacks find the window through their last argument; one adds lines, the
 * other calls EnvironmentCleanup at the first command. Lines of the profile and login's own notes
 * end up in the same list box.
 */
#include "client/programs/login/profile_window.h"

#include "client/programs/common/help.h"
#include "client/programs/common/status_window.h"
#include "client/programs/login/edition.h"
#include "client/programs/login/resources/resource_ids.h"
#include "client/programs/login/waiting.h"
#include "client/shared/login_state.h"
#include "orvex/client_support.h"
#include "orvex/login.h"
#include "orvex/mail.h"
#include "orvex/profile.h"
#include "platform/base/handle.h"
#include "platform/base/wait_cursor.h"
#include "platform/base/window_placement.h"

#include <utility>

namespace login {
namespace {

constexpr DWORD kHelpTopic = 9;
constexpr int kTabStop = 50;

/// 0 also when the profile names no mail service, or that does not answer.
uint16_t CountNewMail(const std::string& user)
{
    char service[VEV_NAME_SIZE] = "";
    if (VevGetGlobalVar(VEV_VAR_MAIL_SETTING, service, sizeof service) != VEV_OK || !*service)
        return 0;
    int16_t revision;
    base::Handle<VEV_MAIL_SESSION*, VevEndMailSession> session;
    uint16_t count = 0;
    // The count is asked for only once a session has started. The handle ends that session on
    // return, whether or not the count succeeded.
    const bool isCounted = VevStartMailSession(user.c_str(), service, &revision, session.Receive()) == VEV_OK &&
                           VevCountNewMailMsgs(session.Get(), user.c_str(), &count) == VEV_OK;
    return isCounted ? count : 0;
}

class ProfileWindow : public programs::StatusWindow {
public:
    explicit ProfileWindow(std::string lastLogin) : StatusWindow(IDD_PROFILE), m_lastLogin(std::move(lastLogin)) {}

    void ProcessProfile()
    {
        const base::WaitCursor waiting;
        // `this` travels along as the callbacks' last argument, since static functions have no
        // object of their own.
        const VEV_STATUS status =
            VevProcessProfileEx(m_user.c_str(), OnProfileMessage, OnProfileCommand, this, FALSE, TRUE);
        // A command that has failed has said so itself.
        if (status != VEV_OK && status != VEV_PROFILE_FAILED)
            AddNote(IDS_PROFILE_NOT_RUN, status);
    }

    void ReportMail() const
    {
        // Zero adds no note, 1 picks the singular text, and 2 or more the plural.
        if (const uint16_t count = CountNewMail(m_user))
            AddNote(count == 1 ? IDS_ONE_NEW_MESSAGE : IDS_NEW_MESSAGES, count);
    }

private:
    static void WINAPI OnProfileMessage(uint32_t, uint32_t, const char* text, void* self)
    {
        const auto& window = *static_cast<ProfileWindow*>(self);
        if (text && *text)
            window.AddLine(text);
        // The profile runs inside a single call, so without this the window could not repaint or
        // react until that call returns.
        base::PumpMessages(window.Window());
    }

    /// The first command shows that the profile runs, so what an earlier run has set makes room for it.
    static int WINAPI OnProfileCommand(uint32_t, const char*, const char*, const char*, void* self)
    {
        // The exchange sets the flag and gives its old value: false at the first command, which
        // cleans up, and true from then on.
        if (!std::exchange(static_cast<ProfileWindow*>(self)->m_profileRuns, true))
            EnvironmentCleanup();
        return TRUE;
    }

    void OnInit() override
    {
        programs::SetProgramIcon(Window());
        if (const HWND owner = GetWindow(Window(), GW_OWNER))
            base::CenterOnWindow(Window(), owner);
        else
            PositionDialog(Window());
        SetText(IDC_USER, m_user);
        SetText(IDC_LAST_LOGIN, m_lastLogin);
        // With a count of 1 the value is the distance between stops, which fall at 50, 100, 150
        // dialog units and so on.
        Send(IDC_PROFILE_LINES, LB_SETTABSTOPS, 1, reinterpret_cast<LPARAM>(&kTabStop));
        // A list box does not widen its scroll range as lines are added, so the width is set by
        // hand.
        Send(IDC_PROFILE_LINES, LB_SETHORIZONTALEXTENT, kEdition.lineWidth);
    }

    void OnCommand(int id, int notification) override
    {
        if (id == IDC_HELP_BUTTON)
            programs::ShowHelp(Window(), kHelpTopic);
        else if (id == IDOK || id == IDCANCEL)
            programs::CloseHelp(Window());
        // Reached for each command, so the base class still sees OK and Cancel after help has been
        // closed.
        StatusWindow::OnCommand(id, notification);
    }

    void AddLine(const char* text) const
    {
        // The answer is the index of the new line. Making that the top line keeps the latest
        // output in view.
        const LRESULT line = Send(IDC_PROFILE_LINES, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text));
        Send(IDC_PROFILE_LINES, LB_SETTOPINDEX, line);
    }

    /// A line of login's own, set off from the profile's.
    void AddNote(UINT format, unsigned number) const
    {
        char note[256];
        LoadStringf(programs::Resources(), format, note, sizeof note, number);
        AddLine("  ");
        AddLine(note);
    }

    // Read once, as the object is made. The profile, the mail count and the display all use this
    // same name.
    const std::string m_user = client::LoggedInUser();
    const std::string m_lastLogin;
    bool m_profileRuns = false;
};

} // namespace

// True says that the window was shown, not that the profile succeeded; the status of the run stays
// within ProcessProfile.
bool RunProfile(HWND owner, const std::string& lastLogin)
{
    ProfileWindow window(lastLogin);
    if (!window.Show(owner))
        return false;
    // Enabled again before the window goes, or Windows would activate another program.
    const DisabledWindow behind(owner);
    window.ProcessProfile();
    RedrawPointer();
    window.ReportMail();
    window.AwaitDismissal(ProfileWindowTimeout());
    return true;
}

} // namespace login
