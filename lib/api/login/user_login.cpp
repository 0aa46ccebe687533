// A user's login without the workstation's extras.

#include "lib/api/login/last_login.h"
#include "lib/api/login/lockout.h"
#include "lib/api/login/login_names.h"
#include "lib/api/login/login_report.h"
#include "lib/api/login/login_steps.h"
#include "lib/api/servers/server_service.h"
#include "lib/wire/outcome.h"
#include "orvex/rpc.h"
#include "orvex/workstation.h"

namespace api {
namespace {

bool IsAvailableLoginService(const VEV_PORT& port)
{
    constexpr uint16_t kAvailable = 0x1;
    VEV_SVC_STATUS service;
    if (IsUnset(&port) || VevGetSvcStatus(&port, "", &service) != VEV_OK || service.type != VEV_SVC_TYPE_LOGIN ||
        !(service.state & kAvailable))
        return false;
    ReportService("Existing Service Port", port, service);
    return true;
}

Status ObtainNonce(const VEV_LOGIN_NAMES& candidates, const LoginClient& client, VEV_PORT& loginPort, LoginOffer& offer)
{
    if (const Status status = BeginLogin(loginPort, candidates, client, offer))
        return status;
    const Status status = FollowOffer(client, offer);
    loginPort = offer.loginPort;
    return status;
}

Status Authenticate(const char* typedName, const char* password, const LoginClient& client, VEV_PORT& loginPort,
                    LoginOffer& offer, LoginResult& result)
{
    if (!IsAvailableLoginService(loginPort)) {
        loginPort = wire::kNullPort;
        if (const Status status = FindLoginService(VEV_FAMILY_NATIVE, loginPort))
            return status;
        ReportService("PreLoginService", loginPort);
    }
    VEV_LOGIN_NAMES candidates;
    if (const Status status = BuildLoginNames(typedName, candidates))
        return status;

    Status status = ObtainNonce(candidates, client, loginPort, offer);
    if (wire::IsOutage(status))
        status = ObtainNonce(candidates, client, loginPort, offer);
    if (status)
        return status;
    status = ProvePassword(password, offer, result);
    if (status)
        ReturnNonce(loginPort, offer.nonce);
    return status;
}

} // namespace
} // namespace api

using namespace api;

VEV_STATUS WINAPI VevUserLoginEx(uint16_t kind, uint32_t clientVersion, char* name, char* password,
                                 uint16_t* passwordState, char* lastLogin, VEV_PORT* loginPort,
                                 uint32_t* directorySession, VEV_NONCE* nonce)
{
    const base::WipeOnExit wipe(password, base::OrEmpty(password).size());
    if (!loginPort || !nonce)
        return VEV_BAD_ARGUMENT;
    return Guarded([&] {
        LoginOffer offer;
        LoginResult result;
        const Status status = Authenticate(name, password, {clientVersion, kind}, *loginPort, offer, result);
        if (status == VEV_OK) {
            base::CopyText({name, VEV_NAME_SIZE}, offer.names.names[0]);
            *nonce = offer.nonce;
        } else {
            result = {};
        }
        GiveValue(result.directorySession, directorySession);
        GiveValue(result.passwordState, passwordState);
        if (lastLogin)
            base::CopyText({lastLogin, VEV_LOCAL_LAST_LOGIN_SIZE}, LocalizeLastLogin(result.lastLogin));
        return status;
    });
}

VEV_STATUS WINAPI VevUserLogin(uint16_t kind, uint32_t clientVersion, char* name, const char* password,
                               uint16_t* passwordState, char* lastLogin)
{
    const LoginLockout lockout = TakeLoginLockout();
    if (!lockout)
        return VEV_LOCKED_OUT;
    if (SomebodyIsLoggedIn())
        return VEV_ALREADY_LOGGED_IN;
    if (LacksLogout())
        EndLogin();

    // A copy, since the call clears it and the caller's is read-only.
    Password ownPassword = password;
    VEV_PORT loginPort = wire::kNullPort;
    uint32_t session = 0;
    VEV_NONCE nonce;
    if (const Status status = VevUserLoginEx(kind, clientVersion, name, ownPassword.data(), passwordState, lastLogin,
                                             &loginPort, &session, &nonce))
        return status;
    if (const Status status = StoreUser(loginPort, name, nonce))
        return status;
    return Guarded([&] {
        StoreDefaultDirectory(wire::WithNumber(loginPort, VEV_SERVICE_DIRECTORY), session);
        StoreProfileKey(loginPort, name);
        return VEV_OK;
    });
}
