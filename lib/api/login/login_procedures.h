// The remote procedures of the login service. Names are sent as they are given.
#pragma once

#include "lib/api/directory/caller_text.h"
#include "lib/wire/codec.h"
#include "orvex/login.h"

namespace api {

using LastLoginText = base::FixedString<VEV_LAST_LOGIN_SIZE>;

/// The full names that a typed name may stand for; in an answer, the first is the one that was accepted.
struct VEV_LOGIN_NAMES {
    static constexpr uint16_t kMost = 3;

    uint16_t count = 0;
    Name names[kMost];
    Password password;
};

/// Kinds of profile key.
enum class ProfileKeyKind : uint16_t {
    Keyword = 22,
    WorkstationValue = 102,
};

struct ProfileKey {
    static constexpr size_t kKeywordSize = 16;

    ProfileKeyKind kind;
    base::FixedString<kKeywordSize> keyword;
};

struct ProfileValue {
    Status status = VEV_OK;
    wire::Bytes data;
    base::FixedString<VEV_PROFILE_TEXT_SIZE> text;
};

using VEV_PROFILE_KEYS = std::span<const ProfileKey>;
using VEV_PROFILE_VALUES = std::vector<ProfileValue>;

/// What the login service reads a profile under, in the order of VevGetDvProfileEntryEx.
struct ProfileConditions {
    uint16_t a;
    uint16_t b;
    uint16_t c;
};

struct LoginClient {
    uint32_t version;
    uint16_t kind;
};

enum class Disposition : uint16_t {
    Finish = 0,
    ContinueAtNamedService = 4,
};

struct LoginOffer {
    VEV_NONCE nonce{};
    VEV_LOGIN_NAMES names;
    VEV_PORT loginPort{};
    Disposition disposition{};
};

struct LoginResult {
    LastLoginText lastLogin;
    uint32_t directorySession = 0; ///< four bytes in the order of the wire
    uint16_t passwordState = VEV_PASSWORD_GOOD;
};

/// The first step of a workstation's login, by the older procedure where the service lacks the newer.
Status BeginLogin(const VEV_PORT& port, const VEV_LOGIN_NAMES& candidates, const LoginClient& client,
                  LoginOffer& offer);
/// A preliminary nonce, by the newest of three procedures that the service has. The newest needs `addresses`.
Status RequestNonce(const VEV_PORT& port, const LoginClient& client, std::span<const VEV_PORT> addresses,
                    VEV_NONCE& nonce);
/// The password step. `names` holds the scrambled password, and receives the accepted name if it succeeds.
Status FinishLogin(const VEV_PORT& port, const VEV_NONCE& nonce, VEV_LOGIN_NAMES& names, LoginResult& result);
/// The password step of a service; `verdict` is its result when the call itself succeeds.
Status PresentCredentials(const VEV_PORT& port, const VEV_NONCE& nonce, const Name& user, const Password& scrambled,
                          Status& verdict);
/// Awaits no answer.
Status ReturnNonce(const VEV_PORT& port, const VEV_NONCE& nonce);
/// The port of the login service that is responsible for a user.
Status LocateLoginService(const VEV_PORT& port, const Name& user, VEV_PORT& responsible);

Status ReadProfileValues(const VEV_PORT& port, const Name& user, VEV_PROFILE_KEYS keys, VEV_PROFILE_VALUES& values);
Status ReadProfileValues(const VEV_PORT& port, const Name& user, VEV_PROFILE_KEYS keys,
                         const ProfileConditions& conditions, VEV_PROFILE_VALUES& values);
/// Has the service interpret the user's profile and stream the commands to `receiver`.
Status StreamProfile(const VEV_PORT& port, const Name& user, const VEV_PORT& receiver);

/// Whose nonce it is that the workstation at `holder` presented; `detail` is the first of the reply's two words.
Status IdentifyNonce(const VEV_PORT& port, const VEV_NONCE& nonce, const VEV_PORT& holder, Name& user,
                     uint16_t& detail);
Status KillLogins(const VEV_PORT& port, const VEV_NONCE& administrator, const Name& user);
/// Awaits no answer.
Status ForwardUserMessage(const VEV_PORT& port, const Name& sender, const Name& recipient, wire::ByteView message);
Status ResetCapabilities(const VEV_PORT& port, const Name& user, uint16_t value);
Status ReadPhysicalLocation(const VEV_PORT& port, const VEV_PORT& asked, VEV_PHYS_LOC& location);
/// By the older procedure where the service lacks the newer.
Status ReadUserPorts(const VEV_PORT& port, const Name& user, VEV_USER_PORTS& ports);
/// Asked of a workstation rather than of the login service.
Status ReadRemoteUserName(const VEV_PORT& port, Name& user);

} // namespace api
