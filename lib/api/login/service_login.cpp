// The logins of services, which keep their credential apart from the workstation's.

#include "lib/api/directory/session.h"
#include "lib/api/login/login_service.h"
#include "lib/api/login/login_steps.h"
#include "lib/api/rpc/location.h"
#include "lib/api/scramble/password_scramble.h"
#include "lib/api/variables/variable_store.h"
#include "lib/wire/port.h"
#include "orvex/convert.h"
#include "platform/base/scope_exit.h"

namespace api {
namespace {

constexpr uint32_t kLibraryRevision = 85600;

/// Asks this machine's own login service, and another only when that one is not reached.
Status FindResponsibleService(const Name& user, VEV_PORT& responsible)
{
    constexpr uint8_t kFirstScope = 1;
    constexpr uint8_t kSecondScope = 5;
    VEV_PORT asked;
    Status status = VevCreateLocalWkp(VEV_SERVICE_LOGIN, &asked);
    if (status == VEV_OK)
        status = LocateLoginService(asked, user, responsible);
    if (status < VEV_NOT_A_SOCKET || status > VEV_TRANSPORT_ERROR)
        return status;
    if (FindService(VEV_SERVICE_LOGIN, asked, kFirstScope, kSecondScope, kLibraryRevision) != VEV_OK)
        return VEV_LOGIN_NO_SERVICE;
    return LocateLoginService(asked, user, responsible);
}

Status Present(const VEV_PORT& service, const VEV_NONCE& nonce, const Name& user, const char* password)
{
    Password scrambled = password;
    const base::WipeOnExit wipe(scrambled);
    ScramblePassword(scrambled.Buffer(), nonce.first);
    Status verdict = VEV_OK;
    const Status status = PresentCredentials(service, nonce, user, scrambled, verdict);
    if (status == VEV_OK)
        return verdict;
    ReturnNonce(service, nonce);
    return status <= VEV_TRANSPORT_ERROR ? VEV_LOGIN_NO_SERVICE : status;
}

Status LoginWithPassword(const char* name, const char* password, uint16_t kind, VEV_NONCE& nonce)
{
    Name user;
    if (const Status status = TakeName(nullptr, name, user))
        return status;
    VevConvLatin1ToAscii(user.data());
    VEV_PORT service;
    if (const Status status = FindResponsibleService(user, service))
        return status;
    const bool isNative = wire::AddressOf(service).family == VEV_FAMILY_NATIVE;
    SetVariable(VEV_VAR_DIRECTORY_PORT, isNative ? wire::WithNumber(service, VEV_SERVICE_DIRECTORY) : VEV_PORT{});

    std::vector<VEV_PORT> addresses;
    if (ListOwnAddresses(VEV_FAMILY_NATIVE, addresses) != VEV_OK || addresses.empty())
        return VEV_ADDRESS_NOT_AVAILABLE;
    if (RequestNonce(service, {kLibraryRevision, kind}, addresses, nonce) != VEV_OK)
        return VEV_LOGIN_NO_SERVICE;
    return Present(service, nonce, user, password);
}

Status LogInAndStoreNonce(const char* name, const char* password, uint16_t kind)
{
    VEV_NONCE nonce;
    if (const Status status = Guarded([&] { return LoginWithPassword(name, password, kind, nonce); }))
        return status;
    return VevSetNonce(&nonce);
}

} // namespace
} // namespace api

using namespace api;

VEV_STATUS WINAPI VevLogin(const char* name, const char* password)
{
    if (VevDetachServiceBackend() != VEV_OK)
        return VEV_LOGIN_NO_PRIVATE_STORE;
    return LogInAndStoreNonce(name, password, VEV_LOGIN_SERVICE);
}

VEV_STATUS WINAPI VevLogout()
{
    VEV_NONCE nonce;
    if (const Status status = VevGetNonce(&nonce))
        return status;
    return VevNonceLogout(&nonce);
}

VEV_STATUS WINAPI VevNonceLogout(const VEV_NONCE* nonce)
{
    if (!nonce)
        return VEV_BAD_ARGUMENT;
    const auto port = DefaultLoginPort();
    return port ? ReturnNonce(*port, *nonce) : VEV_BAD_FAMILY;
}

VEV_STATUS WINAPI VevLoginServiceUser(const char* name, const char* password, uint16_t kind)
{
    MarkServiceBackEnd();
    VEV_TASK_GLOBALS* const former = TaskGlobals();
    const bool logsFormerOut = HasTaskGlobalsToItself();
    if (const Status status = CreateTaskGlobals())
        return status;
    base::ScopeExit undo([&] {
        VevLogoutServiceUser();
        VevSetTaskGlobalBEp(former);
    });
    if (const Status status = LogInAndStoreNonce(name, password, kind))
        return status;
    Name fullName = name;
    if (const Status status = VevFormatDvName(fullName.data()))
        return status;
    if (const Status status = VevSetUserName(fullName.c_str()))
        return status;
    undo.Dismiss();
    if (logsFormerOut) {
        VEV_TASK_GLOBALS* const current = TaskGlobals();
        VevSetTaskGlobalBEp(former);
        VevLogoutServiceUser();
        VevSetTaskGlobalBEp(current);
    }
    return VEV_OK;
}

VEV_STATUS WINAPI VevLogoutServiceUser()
{
    if (!TaskGlobals())
        return VEV_NOBODY_TO_LOG_OUT;
    VEV_DV_SESS& session = ImplicitSession();
    VEV_NONCE nonce;
    const bool isLoggedIn = VevGetNonce(&nonce) == VEV_OK;
    // First, so that no thread which shares the variables opens the session again.
    SetVariable(VEV_VAR_NONCE, VEV_NONCE{});
    VevSetUserName("");
    VevEndDvSession(&session);
    if (isLoggedIn)
        VevNonceLogout(&nonce);
    FreeTaskGlobals();
    return VEV_OK;
}
