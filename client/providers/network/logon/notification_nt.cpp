// What the provider does when somebody logs on to Windows NT.
#include "client/providers/interactive_logon.h"
#include "client/providers/last_login.h"
#include "client/providers/network/interface_nt.h"
#include "client/providers/network/library.h"
#include "client/providers/network/logon/attempt.h"
#include "client/providers/network/resources/resource_ids.h"
#include "client/shared/settings.h"
#include "orvex/setup.h"
#include "orvex/workstation_service.h"
#include "platform/base/memory.h"
#include "platform/base/plain_dialog.h"
#include "platform/base/window_placement.h"

#include <ntsecapi.h>

namespace provider {
namespace {

class StatusWindow : public base::PlainDialog {
public:
    StatusWindow() : PlainDialog(Resources(), IDD_LOGGING_ON) {}

private:
    void OnInit() override { base::CenterOnScreen(Window()); }
    void OnCommand(int, int) override {}
};

void RecordInteractiveLogon(LUID id)
{
    const VEV_REG_VALUE table[] = {{kInteractiveLogonValue, REG_BINARY, &id, sizeof id}, {}};
    RegistryConfigureKey(HKEY_LOCAL_MACHINE, client::kLoginKey, table, TRUE);
}

bool UsesWindowsLogon()
{
    DWORD uses = 0;
    const VEV_REG_VALUE table[] = {{"UseWindowsNtLogon", REG_DWORD, &uses, sizeof uses}, {}};
    RegistryReadKey(HKEY_LOCAL_MACHINE, client::kLoginKey, table);
    return uses != 0;
}

/// Converts as an edit control does, so that a password set in a dialog matches. In place, so that no copy is left on
/// the heap. `text` starts out zeroed.
void Narrow(const UNICODE_STRING& wide, UserName& text)
{
    constexpr int kLongest = UserName::kSize - 1;
    WideCharToMultiByte(CP_ACP, 0, wide.Buffer, std::min<int>(wide.Length / sizeof(wchar_t), kLongest), text.data(),
                        kLongest, "?", nullptr);
}

LogonAttempt LogOnAs(const UserName& user, const UNICODE_STRING& widePassword)
{
    UserName password;
    const base::WipeOnExit wipe(password);
    Narrow(widePassword, password);
    return LogOn(user, password.c_str());
}

/// Returns what to tell the user when it fails.
std::optional<std::string> LogOnToNetwork(const MSV1_0_INTERACTIVE_LOGON& logon)
{
    constexpr DWORD kServicePatience = 90'000;
    constexpr DWORD kPauseBeforeProfile = 2000;
    if (WaitServiceStart(kServicePatience) != VEV_WS_RUNNING)
        return Text(IDS_SERVICE_NOT_STARTED);

    UserName user;
    Narrow(logon.UserName, user);
    const LogonAttempt attempt = LogOnAs(user, logon.Password);
    if (attempt.status)
        return BlamesCredentials(attempt.status) ? Text(IDS_LOGON_REFUSED_FOR) + user.c_str()
                                                 : DescribeFailure(attempt.status);
    if (attempt.passwordState == VEV_PASSWORD_MUST_CHANGE) {
        VevPcLogout();
        return Text(IDS_PASSWORD_EXPIRING);
    }
    WriteLastLogin(attempt.lastLogin);
    Sleep(kPauseBeforeProfile);
    RunProfileSilently();
    return std::nullopt;
}

void OnInteractiveLogon(const LUID& id, const MSV1_0_INTERACTIVE_LOGON* logon)
{
    RecordInteractiveLogon(id);
    if (const VEV_STATUS status = VevPcLogout(); status != VEV_OK && status != VEV_NOBODY_TO_LOG_OUT) {
        WriteLastLogin("");
        return ShowError(nullptr, Text(IDS_FORMER_USER));
    }
    if (!logon || !UsesWindowsLogon())
        return;

    StatusWindow status;
    status.Show(nullptr);
    base::PumpMessages();
    if (const auto failure = LogOnToNetwork(*logon)) {
        WriteLastLogin("");
        ShowError(status.Window(), *failure);
    }
}

} // namespace
} // namespace provider

DWORD APIENTRY NPLogonNotify(LUID* id, const wchar_t*, void* credentials, const wchar_t*, void*, wchar_t* station,
                             void*, wchar_t** script)
{
    if (script)
        *script = nullptr;
    const bool isService = station && lstrcmpiW(station, L"SvcCtl") == 0;
    if (id && !isService)
        base::Guarded([&] { provider::OnInteractiveLogon(*id, static_cast<MSV1_0_INTERACTIVE_LOGON*>(credentials)); });
    return WN_SUCCESS;
}

DWORD APIENTRY NPPasswordChangeNotify(const wchar_t*, void*, const wchar_t*, void*, wchar_t*, void*, DWORD)
{
    return WN_SUCCESS;
}
