// The server service, which every server runs, and the ways to reach one.
#pragma once

#include "lib/api/directory/caller_text.h"
#include "lib/wire/port.h"
#include "lib/wire/rpc.h"

namespace api {

constexpr rpc::Interface kServerService{7};

/// Whether a caller's port argument leaves the choice to the library.
inline bool IsUnset(const VEV_PORT* port)
{
    return !port || *port == wire::kNullPort;
}

/// The caller's port, or else the one that `find(VEV_PORT&)` yields, which a caller's null port then receives.
template <typename Find>
Status GivenOrFound(VEV_PORT* given, VEV_PORT& port, const Find& find)
{
    if (!IsUnset(given)) {
        port = *given;
        return VEV_OK;
    }
    if (const Status status = find(port))
        return status;
    GiveValue(port, given);
    return VEV_OK;
}

/// GivenOrFound for any service of a type.
Status GivenOrAnyService(uint16_t type, VEV_PORT* given, VEV_PORT& port);
/// A nearby service of a type whose revision is at least `lowest`.
Status FindNearbyService(uint16_t type, uint32_t lowest, VEV_PORT& port);

/// The directory object whose port is that of a server's server service.
std::string ServerEntryName(std::string_view server);

/// `notMember` unless the logged-in user is on the list.
Status RequireMembership(VEV_DV_SESS* session, const std::string& list, Status notMember);

} // namespace api
