// The calls that stand directly on the login service.

#include "lib/api/login/login_service.h"

#include "lib/api/directory/session.h"
#include "lib/api/servers/server_service.h"
#include "lib/api/variables/variable_store.h"
#include "orvex/convert.h"
#include "orvex/rpc.h"
#include "orvex/servers.h"

#include <windows.h>

namespace api {
namespace {

/// The login service knows names in plain ASCII.
Status TakeUser(const char* name, Name& user)
{
    if (const Status status = TakeName(nullptr, name, user))
        return status;
    VevConvLatin1ToAscii(user.data());
    return VEV_OK;
}

Status TakeCompletedUser(const char* name, Name& user)
{
    Name completed;
    if (const Status status = TakeName(nullptr, name, completed))
        return status;
    if (const Status status = VevFormatDvName(completed.data()))
        return status;
    return TakeUser(completed.c_str(), user);
}

/// One keyword of one user's profile.
struct ProfileQuery {
    Name user;
    ProfileKey key{ProfileKeyKind::Keyword};
    VEV_PROFILE_VALUES values;

    Status Take(const char* givenUser, const char* keyword)
    {
        if (const Status status = TakeUser(givenUser, user))
            return status;
        return TakeText(nullptr, Conversion::ToAscii, keyword, key.keyword, VEV_DV_TEXT_TOO_LONG);
    }

    Status Give(char* value, char* text) const
    {
        if (values.empty())
            return VEV_BAD_MESSAGE;
        const ProfileValue& entry = values.front();
        const std::span characters(reinterpret_cast<const char*>(entry.data.data()), entry.data.size());
        if (value)
            base::CopyText({value, VEV_PROFILE_VALUE_SIZE}, base::TextIn(characters));
        if (text)
            base::CopyText({text, VEV_PROFILE_TEXT_SIZE}, entry.text);
        return entry.status;
    }
};

Status GivenOrNearbyLoginService(VEV_PORT* given, uint32_t lowest, VEV_PORT& port)
{
    return GivenOrFound(given, port,
                        [&](VEV_PORT& found) { return FindNearbyService(VEV_SERVICE_LOGIN, lowest, found); });
}

/// The user's own login service, if it is new enough to end logins.
Status FindServiceThatKills(const Name& user, VEV_PORT& port)
{
    constexpr uint32_t kLowestRevision = 41150;
    VEV_PORT any;
    if (const Status status = VevEasyFindSvc(VEV_SERVICE_LOGIN, &any))
        return status;
    if (const Status status = LocateLoginService(any, user, port))
        return status;
    uint32_t revision = 0;
    if (const Status status = VevGetSvrLRev(&port, nullptr, nullptr, &revision, nullptr, nullptr, nullptr))
        return status;
    return revision < kLowestRevision ? VEV_NO_SUCH_PROCEDURE : VEV_OK;
}

Status RequireAdministratorOf(const Name& user)
{
    if (std::ranges::count(user.View(), '@') != 2)
        return VEV_DV_BAD_NAME;
    const std::string list = VEV_ADMIN_LIST_NAME "@" + std::string(ParentOf(user));
    return OnImplicitSession(RequireMembership, list, VEV_LOGIN_NOT_ADMINISTRATOR);
}

} // namespace

std::optional<VEV_PORT> DefaultLoginPort()
{
    VEV_PORT directory;
    if (GetVariable(VEV_VAR_DIRECTORY_PORT, directory) != VEV_OK)
        return std::nullopt;
    switch (wire::AddressOf(directory).family) {
    case VEV_FAMILY_NATIVE:
        return wire::WithNumber(directory, VEV_SERVICE_LOGIN);
    case VEV_FAMILY_IP:
        return directory;
    default:
        return std::nullopt;
    }
}

Status GetProfileEntryEx(VEV_PORT* loginPort, const char* user, const char* keyword,
                         const ProfileConditions& conditions, char* value, char* text)
{
    constexpr uint32_t kLowestRevision = 50000;
    ProfileQuery query;
    if (const Status status = query.Take(user, keyword))
        return status;
    VEV_PORT port;
    if (const Status status = GivenOrNearbyLoginService(loginPort, kLowestRevision, port))
        return status;
    if (const Status status = ReadProfileValues(port, query.user, {&query.key, 1}, conditions, query.values))
        return status;
    return query.Give(value, text);
}

} // namespace api

using namespace api;

VEV_STATUS WINAPI VevGetDvProfileEntry(const char* user, const char* keyword, char* value, char* text)
{
    ProfileQuery query;
    if (const Status status = query.Take(user, keyword))
        return status;
    VEV_PORT port;
    if (const Status status = VevEasyFindSvc(VEV_SERVICE_LOGIN, &port))
        return status;
    if (const Status status = ReadProfileValues(port, query.user, {&query.key, 1}, query.values))
        return status;
    return query.Give(value, text);
}

VEV_STATUS WINAPI VevGetDvProfileEntryEx(const char* user, const char* keyword, uint16_t a, uint16_t b, uint16_t c,
                                         char* value, char* text)
{
    return GetProfileEntryEx(nullptr, user, keyword, {a, b, c}, value, text);
}

VEV_STATUS WINAPI VevGetUserPorts(const VEV_DV_SESS* session, VEV_PORT* loginPort, const char* user,
                                  VEV_USER_PORTS* ports)
{
    constexpr uint32_t kLowestRevision = 41000;
    VEV_PORT port;
    if (const Status status = GivenOrNearbyLoginService(loginPort, kLowestRevision, port))
        return status;
    if (!ports)
        return VEV_OK;
    ports->count = 0;
    Name name;
    if (const Status status = TakeName(session, user, name))
        return status;
    const Status status = ReadUserPorts(port, name, *ports);
    if (status)
        ports->count = 0;
    return status;
}

VEV_STATUS WINAPI VevKillLogin(const char* user, uint16_t delay, const char* message)
{
    constexpr uint16_t kLongestDelay = 32000;
    Name name;
    if (const Status status = TakeCompletedUser(user, name))
        return status;
    VEV_PORT port;
    if (const Status status = FindServiceThatKills(name, port))
        return status;
    if (const Status status = Guarded([&] { return RequireAdministratorOf(name); }))
        return status;
    if (!base::OrEmpty(message).empty()) {
        VevSendUserMsg(name.c_str(), message);
        Sleep(std::min(delay, kLongestDelay));
    }
    VEV_NONCE administrator;
    if (const Status status = VevGetNonce(&administrator))
        return status;
    return KillLogins(port, administrator, name);
}

VEV_STATUS WINAPI VevResetCaps(VEV_PORT* loginPort, const char* user, uint16_t value)
{
    Name name;
    if (const Status status = TakeName(nullptr, user ? user : "", name))
        return status;
    VEV_PORT port;
    if (const Status status = GivenOrAnyService(VEV_SERVICE_LOGIN, loginPort, port))
        return status;
    return ResetCapabilities(port, name, value);
}

VEV_STATUS WINAPI VevSendUserMsg(const char* recipient, const char* message)
{
    constexpr size_t kMessageSize = 80;
    if (!message)
        return VEV_DV_BAD_NAME;
    Name to;
    if (const Status status = TakeCompletedUser(recipient, to))
        return status;
    VEV_PORT port;
    if (const Status status = VevEasyFindSvc(VEV_SERVICE_LOGIN, &port))
        return status;
    Name from;
    if (const Status status = VevGetUserName(from.data()))
        return status;
    VevConvLatin1ToAscii(from.data());

    // The terminator travels only where there is room for it; receivers count on that.
    const size_t length = std::min(std::string_view(message).size() + 1, kMessageSize);
    return ForwardUserMessage(port, from, to, {reinterpret_cast<const uint8_t*>(message), length});
}

VEV_STATUS WINAPI VevGetPhysicalLoc(VEV_PORT* loginPort, const VEV_PORT* asked, VEV_PHYS_LOC* location)
{
    if (!asked || !location)
        return VEV_BAD_ARGUMENT;
    VEV_PORT port;
    if (const Status status = GivenOrAnyService(VEV_SERVICE_LOGIN, loginPort, port))
        return status;
    return ReadPhysicalLocation(port, *asked, *location);
}

VEV_STATUS WINAPI VevGetRemoteUserName(const VEV_PORT* port, char* name)
{
    if (!port || !name)
        return VEV_BAD_ARGUMENT;
    Name user;
    if (const Status status = ReadRemoteUserName(*port, user))
        return status;
    base::CopyText({name, VEV_NAME_SIZE}, user);
    return VEV_OK;
}
