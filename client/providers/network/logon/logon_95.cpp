// The provider's part in logging on to Windows 95, and off again. Windows calls NPLogon twice: to have the user logged
// on, and when that is done to get the script that is to run on the desktop.
#include "client/providers/last_login.h"
#include "client/providers/network/interface_95.h"
#include "client/providers/network/library.h"
#include "client/providers/network/logon/logon_dialog_95.h"
#include "client/providers/network/logon/user_profile_95.h"
#include "client/providers/network/logon/user_watch_95.h"
#include "client/providers/network/resources/resource_ids.h"
#include "client/providers/password_change.h"
#include "client/shared/login_state.h"
#include "client/shared/settings.h"
#include "platform/base/files.h"
#include "platform/base/immortal.h"
#include "platform/base/process.h"
#include "platform/base/protected_text.h"
#include "platform/base/registry.h"

namespace provider {
namespace {

constexpr VEV_STATUS kUnknownUser = 2;

/// From a successful logon until Windows asks for its script.
base::Immortal<std::optional<std::string>> g_lastLogin;

base::RegistryKey WindowsLogonSettings()
{
    return base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "Network\\Logon");
}

bool ProfilesAreKept()
{
    return WindowsLogonSettings().ReadDword("UserProfiles").value_or(0) != 0;
}

/// Empty when the client's folder is not recorded.
std::string ClientProgram(const char* fileName)
{
    const auto folder = client::ProgramFolder();
    return folder ? base::JoinPath(*folder, fileName) : "";
}

/// Unquoted, a path with a blank would let another program be started.
std::string CommandLine(const std::string& program, const std::string& arguments)
{
    return (program.find(' ') == program.npos ? program : base::QuoteArgument(program)) + ' ' + arguments;
}

bool ReadAutomaticLogon(Credentials& credentials)
{
    const auto settings = client::Settings();
    const auto user = settings.ReadString("Username");
    auto windowsUser = WindowsLogonSettings().ReadString("username");
    if (!settings.ReadDword("AutoLogon").value_or(0) || !user || !windowsUser)
        return false;
    OemToCharA(windowsUser->c_str(), windowsUser->data());
    if (lstrcmpiA(user->c_str(), windowsUser->c_str()) != 0)
        return false;
    credentials.user = *user;
    return base::RevealText(settings.ReadString("ProtectedPassword").value_or(""), credentials.password.Buffer());
}

bool IsWorthRetyping(VEV_STATUS status)
{
    return status == VEV_DV_INVALID_PASSWORD || status == VEV_LOGIN_REFUSED || status == VEV_LOGIN_TOO_MANY_FAILURES ||
           status == kUnknownUser;
}

class Logon {
public:
    Logon(HWND owner, LogonInfo& info, std::span<char> script) : m_owner(owner), m_info(info), m_script(script) {}

    DWORD Run(DWORD flags);

private:
    bool TakeKnownCredentials(DWORD flags);
    LogonAttempt Attempt();
    bool RequestUpdate() const;
    void Explain(const LogonAttempt& attempt) const;
    DWORD Finish(const LogonAttempt& attempt) const;

    HWND m_owner;
    LogonInfo& m_info;
    std::span<char> m_script;
    Credentials m_credentials;
    /// The credentials are those that Windows handed in.
    bool m_isWindowsOwn = false;
};

DWORD Logon::Run(DWORD flags)
{
    bool insists = flags & kMustValidate;
    for (bool asks = !TakeKnownCredentials(flags);; asks = true) {
        if (asks && !AskForCredentials(m_owner, m_credentials))
            return WN_CANCEL;
        const LogonAttempt attempt = Attempt();
        if (attempt.status == VEV_OK)
            return Finish(attempt);
        if (attempt.status == VEV_LOGIN_CLIENT_OUTDATED && RequestUpdate())
            return ERROR_NO_LOGON_SERVERS;
        Explain(attempt);
        insists |= IsWorthRetyping(attempt.status);
        if (!insists)
            return ERROR_NO_LOGON_SERVERS;
    }
}

bool Logon::TakeKnownCredentials(DWORD flags)
{
    m_credentials.user = m_info.user;
    if (flags != 0)
        return flags & kPrimaryLogon && ReadAutomaticLogon(m_credentials);
    base::CopyText(m_credentials.password.Buffer(), base::OrEmpty(m_info.password));
    m_isWindowsOwn = true;
    return true;
}

LogonAttempt Logon::Attempt()
{
    // Windows logs its own user on with these, and passes them to the other providers.
    if (!std::exchange(m_isWindowsOwn, false) && m_info.user && m_info.password) {
        base::CopyText({m_info.user, m_info.userSize}, m_credentials.user);
        base::CopyText({m_info.password, m_info.passwordSize}, m_credentials.password);
    }
    LogonAttempt attempt = LogOn(m_credentials.user, m_credentials.password.c_str());
    m_credentials.ForgetPassword();
    return attempt;
}

bool Logon::RequestUpdate() const
{
    const std::string program = ClientProgram("REVUPDATE.EXE");
    const std::string script = CommandLine(program, "/AUTO");
    return !program.empty() && script.size() < m_script.size() && base::CopyText(m_script, script);
}

void Logon::Explain(const LogonAttempt& attempt) const
{
    WriteLastLogin("");
    if (attempt.status == VEV_OK)
        return ShowError(m_owner, Text(IDS_PASSWORD_EXPIRING));
    if (!BlamesCredentials(attempt.status) && attempt.status != kUnknownUser)
        return ShowError(m_owner, DescribeFailure(attempt.status));
    const bool isFullName = m_credentials.user.View().find('@') != std::string_view::npos;
    ShowError(m_owner, Text(IDS_LOGON_REFUSED) + (isFullName ? "" : '\n' + Text(IDS_USE_FULL_NAME)));
}

DWORD Logon::Finish(const LogonAttempt& attempt) const
{
    if (attempt.passwordState != VEV_PASSWORD_GOOD) {
        Explain(attempt);
        if (AskForNewPassword(m_owner, {m_info.user, m_info.password, m_info.passwordSize}) != ERROR_SUCCESS &&
            attempt.passwordState == VEV_PASSWORD_MUST_CHANGE) {
            EndLogin();
            return ERROR_NO_LOGON_SERVERS;
        }
    }
    NoteLogonThroughWindows();
    client::ForgetFailedLogins();
    if (ProfilesAreKept())
        RestoreUserProfile();
    *g_lastLogin = attempt.lastLogin;
    return WN_SUCCESS;
}

/// The login program shows the profile as it runs; without that program it runs here.
void ArrangeProfile(const std::string& lastLogin, std::span<char> script)
{
    WriteLastLogin(lastLogin);
    const std::string program = ClientProgram("LOGIN.EXE");
    const std::string command = CommandLine(program, kRunProfileSwitch + lastLogin);
    if (!program.empty() && base::FileExists(program) && command.size() + 1 < script.size())
        base::CopyText(script, command);
    else
        RunProfileSilently();
}

} // namespace
} // namespace provider

using namespace provider;

DWORD WINAPI NPLogon(HWND owner, LogonInfo* logon, LogonInfo*, char* scriptBuffer, DWORD scriptSize, DWORD flags)
{
    return Entry([&]() -> DWORD {
        const std::span script(scriptBuffer, scriptBuffer ? scriptSize : 0);
        base::CopyText(script, "");
        if (!client::Settings().ReadDword("UseCommonLogon").value_or(1))
            return ERROR_NO_LOGON_SERVERS;

        // There is none when the logon failed, or when somebody was logged in before it.
        const auto lastLogin = std::exchange(*g_lastLogin, std::nullopt);
        if (flags & kLogonDone) {
            if (lastLogin)
                ArrangeProfile(*lastLogin, script);
            return WN_SUCCESS;
        }
        if (!EndOwedLogin()) {
            ShowError(owner, Text(IDS_FORMER_USER));
            return ERROR_NO_LOGON_SERVERS;
        }
        if (!client::LoggedInUser().empty())
            return WN_SUCCESS;
        return logon ? Logon(owner, *logon, script).Run(flags) : ERROR_INVALID_PARAMETER;
    });
}

DWORD WINAPI NPLogoff(HWND, LogonInfo*, DWORD reason)
{
    if (reason == kLogoffCommitted) {
        if (ProfilesAreKept())
            base::Guarded(StoreUserProfile);
        EndLogin();
    }
    return WN_SUCCESS;
}
