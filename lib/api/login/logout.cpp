// The logouts of the workstation and of its user.

#include "lib/api/environment/user_environment.h"
#include "lib/api/login/lockout.h"
#include "lib/api/login/login_steps.h"
#include "lib/api/mappings/mappings.h"
#include "lib/api/rpc/socket_cache.h"
#include "lib/api/variables/variable_store.h"
#include "platform/base/guarded.h"

#include <array>

namespace api {
namespace {

void ClearRedirectorState()
{
    constexpr size_t kLoginBlockSize = 246;
    if (VevGetProtocolPref() == VEV_PROTOCOL_NATIVE)
        DropAllDrives();
    SetVariable(VEV_VAR_LOGIN_FLAG, uint8_t{0});
    SetVariable(VEV_VAR_LOGIN_BLOCK, std::array<uint8_t, kLoginBlockSize>{});
}

void ClearMailSetting()
{
    SetVariable(VEV_VAR_MAIL_SETTING, '\0');
}

void EndLoginSession()
{
    uint32_t id = 0;
    VEV_PORT directory;
    if (GetVariable(VEV_VAR_DIRECTORY_SESSION, id) != VEV_OK || id == 0 ||
        GetVariable(VEV_VAR_DIRECTORY_PORT, directory) != VEV_OK)
        return;
    VEV_DV_SESS session = LoginSession(directory, id);
    VevEndDvSession(&session);
    SetVariable(VEV_VAR_DIRECTORY_SESSION, uint32_t{0});
}

/// Leaves the workstation logged out whether or not the servers answer.
void ForgetUser()
{
    EndLoginSession();
    VevLogout();
    SetVariable(VEV_VAR_NONCE, VEV_NONCE{});
    VevSetUserName("");
    FlushSocketCache();
}

/// Takes back what the user had set up, but for the environment, and forgets the user.
void ClearWorkstation()
{
    // First, while messages are still shown: the user is to hear what became of a document.
    DropAllPrinters();
    ClearRedirectorState();
    ClearMailSetting();
    VevEndNbSession(0);
    VevSetNbMachineName("");
    ForgetUser();
    AnnounceLoginState(false);
}

} // namespace

bool LacksLogout()
{
    // Only a logout forgets the session that the login opened.
    uint32_t session = 0;
    return SomebodyIsLoggedIn() || (GetVariable(VEV_VAR_DIRECTORY_SESSION, session) == VEV_OK && session != 0);
}

Status EndLogin()
{
    // Also with nobody logged in: a crash may have left the changes behind.
    EnvironmentCleanup();
    UpdateEnvironmentChanges();
    if (!LacksLogout())
        return VEV_NOBODY_TO_LOG_OUT;
    ClearWorkstation();
    return VEV_OK;
}

} // namespace api

using namespace api;

VEV_STATUS WINAPI VevPcLogout()
{
    const LoginLockout lockout = TakeLoginLockout();
    if (!lockout)
        return VEV_LOCKED_OUT;
    return EndLogin();
}

VEV_STATUS WINAPI VevUserLogout()
{
    const LoginLockout lockout = TakeLoginLockout();
    if (!lockout)
        return VEV_LOCKED_OUT;
    if (!LacksLogout())
        return VEV_NOBODY_TO_LOG_OUT;
    ClearRedirectorState();
    ClearMailSetting();
    ForgetUser();
    return VEV_OK;
}

int32_t WINAPI EnvironmentCleanup()
{
    // When memory runs out, the record of the changes stays for the next clean-up.
    return base::Guarded<LSTATUS>(ERROR_SUCCESS, TakeBackEnvironmentChanges);
}

int32_t WINAPI UpdateEnvironmentChanges()
{
    constexpr UINT kWaitMilliseconds = 5000;
    if (!HasChangedEnvironment())
        return 0;
    return SendMessageTimeoutA(HWND_BROADCAST, WM_WININICHANGE, 0, reinterpret_cast<LPARAM>("Environment"),
                               SMTO_ABORTIFHUNG, kWaitMilliseconds, nullptr);
}
