// Where a group is kept. Names are in plain ASCII.
#pragma once

#include "lib/api/directory/session.h"

namespace api {

/// The port of the directory service on a group's own server.
Status LocateGroup(VEV_DV_SESS* session, const Name& group, VEV_PORT& port);

/// Asks the session's directory service for the networks of the servers that hold a group, by slot.
/// An empty slot is wire::kEveryNetwork.
Status ReadGroupNetworks(VEV_DV_SESS* session, const Name& group, std::vector<uint32_t>& networks);

} // namespace api
