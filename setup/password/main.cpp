// usage: ntpasswd [MUST | WARN]
//
// Changes the logged-in user's network password, and on request the Windows password to the same. With MUST, which
// says that the password has expired, the exit code is 0 only when the network password was changed.
#include "client/programs/common/program.h"
#include "client/shared/login_state.h"
#include "orvex/directory.h"
#include "platform/base/scope_exit.h"
#include "platform/base/strings.h"
#include "setup/password/dialogs.h"
#include "setup/password/resources/resource_ids.h"

#include <shlwapi.h>

namespace password {
namespace {

constexpr int kNotChanged = 1;

class CPasswordApp {
public:
    explicit CPasswordApp(std::string_view mode) : m_isCompulsory(mode == "MUST")
    {
        m_introduction = programs::Text(m_isCompulsory   ? IDS_MUST_CHANGE
                                        : mode == "WARN" ? IDS_SHOULD_CHANGE
                                                         : IDS_MAY_CHANGE);
    }

    int Run()
    {
        ExamineWindows();
        const int error = ChangePasswords();
        CPasswordResultDlg(m_results).Run(nullptr);
        return m_isCompulsory ? error : 0;
    }

private:
    void ExamineWindows()
    {
        if (OSVERSIONINFOA version{sizeof version}; !GetVersionExA(&version)) {
            ShowError(IDS_NO_WINDOWS_VERSION);
        } else if (IsTooOldToChangePassword(version)) {
            m_windows = WindowsPassword::Unavailable;
            m_introduction += programs::Text(IDS_OLD_WINDOWS_NOTE);
        }
    }

    /// Returns 0 when the network password was changed, else kNotChanged or a status.
    int ChangePasswords()
    {
        if (m_user.empty())
            return Fail(IDS_NOBODY_LOGGED_IN);
        if (const VEV_STATUS status = VevStartDvSession(nullptr, VEV_CHARSET_ANSI, nullptr, &m_session))
            return Fail(IDS_NO_SESSION, status);
        const base::ScopeExit endSession([this] { VevEndDvSession(&m_session); });

        const Request request{m_user, m_introduction, m_isCompulsory, [this](const Secret& old) {
                                  return VevVerifySPassword(&m_session, m_user.c_str(), old.ForNetwork(),
                                                            VEV_LOGIN_PASSWORD) == VEV_OK;
                              }};
        Entries entries;
        if (CChangePasswordDlg(request, entries, m_windows).Run(nullptr) != IDOK)
            return kNotChanged;
        if (VevSetSPassword(&m_session, m_user.c_str(), entries.wanted.ForNetwork(), VEV_LOGIN_PASSWORD))
            return Fail(IDS_NETWORK_REFUSED);
        m_results.networkChanged = true;

        if (m_windows == WindowsPassword::Changed) {
            const auto failure = ChangeWindowsPassword(entries.old, entries.wanted);
            m_results.windowsChanged = !failure;
            if (failure)
                ShowError(*failure);
        }
        return 0;
    }

    static int Fail(UINT text, int error = kNotChanged)
    {
        ShowError(text);
        return error;
    }

    const bool m_isCompulsory;
    const std::string m_user = client::LoggedInUser();
    std::string m_introduction;
    WindowsPassword m_windows = UsesWindowsLogon() ? WindowsPassword::Changed : WindowsPassword::Kept;
    VEV_DV_SESS m_session{};
    Results m_results;
};

int Run()
{
    return CPasswordApp(base::Trim(PathGetArgsA(GetCommandLineA()))).Run();
}

} // namespace
} // namespace password

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    return programs::RunProgram("ntpasswdr.dll", password::Run);
}
