// The login of the workstation's own user.

#include "lib/api/login/computer_registration.h"
#include "lib/api/login/lockout.h"
#include "lib/api/login/login_names.h"
#include "lib/api/login/login_report.h"
#include "lib/api/login/login_steps.h"
#include "lib/api/rpc/socket_cache.h"
#include "lib/api/variables/variable_store.h"
#include "lib/wire/outcome.h"
#include "lib/wire/port.h"
#include "orvex/convert.h"
#include "orvex/dvda.h"
#include "orvex/mappings.h"
#include "orvex/messages.h"

#include <algorithm>

namespace api {
namespace {

constexpr uint16_t kMostFailedLogins = 3;

bool HasIpServerAddress()
{
    char address[2];
    return VevGetProtocolPref() == VEV_PROTOCOL_IP &&
           GetPrivateProfileStringA("IpAddresses", "GVX", "", address, sizeof address, kIpSettingsFile) > 0;
}

Status ObtainOffer(const char* typedName, const LoginClient& client, LoginOffer& offer)
{
    VEV_PORT service;
    if (const Status status = FindLoginService(VEV_FAMILY_NATIVE, service))
        return status;
    ReportService("PreLoginService", service);
    VEV_LOGIN_NAMES candidates;
    if (const Status status = BuildLoginNames(typedName, candidates))
        return status;

    const Status status = BeginLogin(service, candidates, client, offer);
    if (status == VEV_OK || !HasIpServerAddress())
        return status;
    if (const Status search = FindLoginService(VEV_FAMILY_IP, service))
        return search;
    return BeginLogin(service, candidates, client, offer);
}

Status Authenticate(const char* typedName, const char* password, const LoginClient& client, LoginOffer& offer,
                    LoginResult& result)
{
    if (const Status status = ObtainOffer(typedName, client, offer))
        return status;
    ReportService("FullLoginService", offer.loginPort);
    if (const Status status = FollowOffer(client, offer))
        return status;
    const Status status = ProvePassword(password, offer, result);
    StoreProfileKey(offer.loginPort, offer.names.names[0]);
    if (status)
        ReturnNonce(offer.loginPort, offer.nonce);
    return status;
}

VEV_PORT DirectoryBeside(const VEV_PORT& loginPort)
{
    if (wire::AddressOf(loginPort).family == VEV_FAMILY_NATIVE)
        return wire::WithNumber(loginPort, VEV_SERVICE_DIRECTORY);
    VEV_PORT familyOnly = wire::kNullPort;
    std::copy_n(loginPort.bytes, sizeof(uint16_t), familyOnly.bytes);
    return familyOnly;
}

/// Sets the workstation up for the user who has just been stored.
void Establish(const LoginOffer& offer, const LoginResult& result)
{
    const Name& user = offer.names.names[0];
    ReportLoginValue("UserName", user.c_str());
    ReportLoginValue("UserNameNative", user.c_str());

    const VEV_PORT directory = DirectoryBeside(offer.loginPort);
    ReportService("DirvaleService", directory);
    ReportLoginValue("DirvaleVersion", std::to_string(StoreDefaultDirectory(directory, result.directorySession)));

    if (VevIsClientRunning(0))
        VevDeleteDriveMapping(VEV_DRIVE_Z, false);
    VevGetDefaultDvdaService(nullptr);
    SetVariable(VEV_VAR_FAILED_LOGINS, uint16_t{0});
    AnnounceLoginState(true);
    if (wire::AddressOf(directory).family == VEV_FAMILY_NATIVE)
        RegisterComputer(result.directorySession, directory);
}

/// An outage, a malformed name or an outdated client must not lock the user out: none says anything about a password.
constexpr bool IsRefusal(Status status)
{
    return status > VEV_TRANSPORT_ERROR && !wire::IsOutage(status) && status != VEV_LOGIN_BAD_NAME &&
           status != VEV_LOGIN_CLIENT_OUTDATED;
}

Status LogWorkstationIn(char* name, const char* password, uint16_t* passwordState, char* lastLogin)
{
    const LoginClient client{VevGetClientVersionNumber(), VEV_LOGIN_WORKSTATION};
    StartLoginReport();
    ReportLoginValue("ClientVersion", std::to_string(client.version));
    ReportLoginValue("PreferredProtocol", std::to_string(VevGetProtocolPref()));
    uint16_t failures = 0;
    if (const Status status = GetVariable(VEV_VAR_FAILED_LOGINS, failures))
        return status;

    LoginOffer offer;
    LoginResult result;
    if (const Status status = failures >= kMostFailedLogins ? VEV_LOGIN_TOO_MANY_FAILURES
                                                            : Authenticate(name, password, client, offer, result)) {
        if (IsRefusal(status))
            SetVariable(VEV_VAR_FAILED_LOGINS, static_cast<uint16_t>(std::min(failures + 1, UINT16_MAX)));
        return status;
    }
    if (const Status status = StoreUser(offer.loginPort, offer.names.names[0].c_str(), offer.nonce))
        return status;
    base::CopyText({name, VEV_NAME_SIZE}, offer.names.names[0]);
    GiveValue(result.passwordState, passwordState);
    if (lastLogin)
        base::CopyText({lastLogin, VEV_LAST_LOGIN_SIZE}, result.lastLogin);
    Establish(offer, result);
    return VEV_OK;
}

} // namespace
} // namespace api

using namespace api;

VEV_STATUS WINAPI VevPcLogin(char* name, const char* password, uint16_t* passwordState, char* lastLogin)
{
    const LoginLockout lockout = TakeLoginLockout();
    if (!lockout)
        return VEV_LOCKED_OUT;
    if (SomebodyIsLoggedIn())
        return VEV_ALREADY_LOGGED_IN;
    // The last login may have ended without a logout, as when the power fails or the credential is lost.
    EndLogin();
    const Status status = Guarded([&] { return LogWorkstationIn(name, password, passwordState, lastLogin); });
    FlushSocketCache();
    return status;
}
