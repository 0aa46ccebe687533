#include "lib/wire/session_owner.h"

#include "lib/wire/status.h"
#include "orvex/sockets.h"
#include "orvex/workstation.h"

#include <cstring>

namespace wire {
namespace {

/// A service keeps variables of its own, which are only those of a login.
bool IsInService()
{
    uint8_t flags = 0;
    return VevGetProtocolPref() == VEV_PROTOCOL_NATIVE && VevGetMsgFlags(&flags) == VEV_BAD_VARIABLE;
}

} // namespace

bool OwnsSessionOf(const VEV_NONCE& opener)
{
    VEV_NONCE current{};
    if (VevGetNonce(&current) == VEV_OK)
        return std::memcmp(&opener, &current, sizeof current) == 0;
    // A service's threads without a login share the sessions of the one that has logged in.
    return !VevGetTaskGlobalBEp() && IsInService();
}

} // namespace wire
