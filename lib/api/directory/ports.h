// Servers by name and by address.
#pragma once

#include "lib/api/directory/session.h"

namespace api {

/// Gives the directory a server's port or its name, with the other zero or empty, and gets both.
Status ExchangeServerAddress(VEV_DV_SESS* session, VEV_PORT& port, ServerName& server);

} // namespace api
