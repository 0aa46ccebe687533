// What a directory-assistance session holds, and the check with which every call on it begins.
#pragma once

#include "lib/api/directory/caller_text.h"
#include "lib/wire/rpc.h"
#include "orvex/dvda.h"
#include "orvex/workstation.h"

namespace api {

constexpr rpc::Interface kDvdaQueries{35};
constexpr uint16_t kDvdaChangePort = 23;

using Location = base::FixedString<VEV_LOCATION_SIZE>;

#pragma pack(push, 1)
/// The block of global memory behind a VEV_DVDA_SESSION.
struct DvdaSession {
    VEV_NONCE nonce;
    VEV_PORT changePort;
    VEV_PORT queryPort;
    uint8_t option;
    uint32_t revision;

    /// The caller's character set, as a directory session numbers it.
    uint16_t CharacterSet() const;
};
#pragma pack(pop)
static_assert(sizeof(DvdaSession) == 51);

/// A copy of a session's block, if the session belongs to the current login.
Status ReadDvdaSession(VEV_DVDA_SESSION handle, DvdaSession& session);
/// VEV_DVDA_OTHER_LOGIN unless `nonce` is that of the user who is logged in now.
Status CheckSameLogin(const VEV_NONCE& nonce);

/// The logged-in user's name, which is never empty.
Status ReadUserName(Name& user);
Location WorkstationLocation();

} // namespace api
