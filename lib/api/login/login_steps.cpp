#include "lib/api/login/login_steps.h"

#include "lib/api/directory/session.h"
#include "lib/api/login/password_text.h"
#include "lib/api/scramble/password_scramble.h"
#include "lib/api/variables/variable_store.h"
#include "lib/wire/port.h"
#include "orvex/rpc.h"

#include <windows.h>

namespace api {
namespace {

void SetFamilyInNetworkOrder(VEV_PORT& port, uint16_t family)
{
    port.bytes[0] = static_cast<uint8_t>(family >> 8);
    port.bytes[1] = static_cast<uint8_t>(family);
}

} // namespace

Status FindLoginService(uint32_t socketKind, VEV_PORT& port)
{
    const auto find = [&](uint8_t firstScope) {
        constexpr uint8_t kSecondScope = 5;
        constexpr uint32_t kLowestRevision = 60000;
        static constexpr uint32_t kTakesLogins = 1;
        return VevFindSvcMP(VEV_SERVICE_LOGIN, socketKind, &port, firstScope, kSecondScope, kLowestRevision,
                            VEV_HIGHEST_REVISION, sizeof kTakesLogins, &kTakesLogins, 0, nullptr, 0, nullptr, 0,
                            nullptr);
    };
    const Status status = find(0);
    return status && VevGetProtocolPref() == VEV_PROTOCOL_NATIVE ? find(1) : status;
}

Status ListOwnAddresses(uint16_t family, std::vector<VEV_PORT>& addresses)
{
    constexpr uint16_t kMostAddresses = 16;
    VEV_PORT all[kMostAddresses];
    uint16_t count = kMostAddresses;
    if (const Status status = VevGetNetAddrs(all, &count))
        return status;
    if (count > kMostAddresses)
        return VEV_ADDRESS_NOT_AVAILABLE;
    for (const VEV_PORT& address : std::span(all, count)) {
        if (wire::AddressOf(address).family == family)
            SetFamilyInNetworkOrder(addresses.emplace_back(address), family);
    }
    return VEV_OK;
}

Status FollowOffer(const LoginClient& client, LoginOffer& offer)
{
    if (offer.disposition == Disposition::Finish)
        return VEV_OK;
    if (offer.disposition != Disposition::ContinueAtNamedService)
        return VEV_LOGIN_REFUSED;

    const uint16_t family = VevGetProtocolPref() == VEV_PROTOCOL_IP ? VEV_FAMILY_IP : VEV_FAMILY_NATIVE;
    std::vector<VEV_PORT> addresses;
    if (const Status status = ListOwnAddresses(family, addresses))
        return status;
    return RequestNonce(offer.loginPort, client, addresses, offer.nonce);
}

Status ProvePassword(const char* password, LoginOffer& offer, LoginResult& result)
{
    const base::WipeOnExit wipe(offer.names.password);
    ConvertTypedPassword(password, offer.names.password);
    ScramblePassword(offer.names.password.Buffer(), offer.nonce.first);
    return FinishLogin(offer.loginPort, offer.nonce, offer.names, result);
}

void StoreProfileKey(const VEV_PORT& loginPort, const Name& user)
{
    constexpr size_t kVariableSize = 8;
    const ProfileKey key{ProfileKeyKind::WorkstationValue};
    VEV_PROFILE_VALUES values;
    if (ReadProfileValues(loginPort, user, {&key, 1}, values) != VEV_OK || values.empty() || values.front().status)
        return;
    wire::Bytes& value = values.front().data;
    value.resize(kVariableSize);
    VevSetGlobalVar(VEV_VAR_PROFILE_KEY, value.data(), kVariableSize);
}

Status StoreUser(const VEV_PORT& loginPort, const char* user, const VEV_NONCE& nonce)
{
    // Other processes take the name to mean that there is a credential, so it comes last.
    Status status = VevSetNonce(&nonce);
    if (status == VEV_OK)
        status = VevSetUserName(user);
    if (status) {
        SetVariable(VEV_VAR_NONCE, VEV_NONCE{});
        ReturnNonce(loginPort, nonce);
    }
    return status;
}

uint32_t StoreDefaultDirectory(const VEV_PORT& port, uint32_t session)
{
    // A directory that cannot tell is assumed to be new enough for its port to be used.
    constexpr uint32_t kAssumedRevision = 60000;
    SetVariable(VEV_VAR_DIRECTORY_PORT, port);
    SetVariable(VEV_VAR_DIRECTORY_SESSION, session);
    uint32_t revision = 0;
    if (ProbeDirectoryRevision(port, revision) != VEV_OK || revision == 0)
        revision = kAssumedRevision;
    SetVariable(VEV_VAR_DIRECTORY_REVISION, revision);
    return revision;
}

VEV_DV_SESS LoginSession(const VEV_PORT& directory, uint32_t id)
{
    VEV_DV_SESS session{.port = directory, .option = VEV_CHARSET_LATIN1, .open = true};
    std::memcpy(session.id, &id, sizeof session.id);
    return session;
}

void AnnounceLoginState(bool loggedIn)
{
    PostMessageA(HWND_BROADCAST, RegisterWindowMessageA(VEV_LOGIN_LOGOUT_MESSAGE), loggedIn, GetTickCount());
}

} // namespace api
