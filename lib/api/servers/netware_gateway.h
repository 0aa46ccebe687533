// The service through which a NetWare server is reached.
#pragma once

#include "lib/api/servers/server_service.h"

namespace api {

constexpr rpc::Interface kNetWareGateway{5001, 2};
/// The word with which each of its requests starts.
constexpr wire::Unused kGatewayPrefix{4};

/// The port of the gateway that the directory names for a NetWare server.
Status FindGateway(VEV_DV_SESS* session, const char* server, VEV_PORT& port);

} // namespace api
