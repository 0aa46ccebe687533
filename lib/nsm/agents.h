// The agents of a server, and how they are reached.
#pragma once

#include "lib/wire/port.h"
#include "lib/wire/rpc.h"
#include "orvex/management.h"

namespace nsm {

// An agent's interface id is also its port number on the server.
constexpr rpc::Interface kServerService{7};
constexpr rpc::Interface kOlderAgent{18};
constexpr rpc::Interface kOlderProtocolAgent{24};
constexpr rpc::Interface kCurrentAgent{25};
constexpr rpc::Interface kAlertService{32};

/// The protocol words of the current procedures. The later one has the longer records.
constexpr uint32_t kFirstProtocol = 1;
constexpr uint32_t kSecondProtocol = 2;

/// Whether the caller asks for level 1, the only one of the calls that have no older form.
inline bool IsOnlyLevel(const uint32_t* level)
{
    return level && *level == 1;
}

/// The port of the server's current agent, or the port that the designator spells out.
Status FindAgent(const VEV_NSM_SERVER* server, VEV_PORT& agent);

/// The port of a service that the directory knows.
Status FindService(const char* name, VEV_PORT& port);

/// Calls the agent that owns the procedure, on the machine of `server`.
template <typename Request, typename Reply>
Status CallAgent(const VEV_PORT& server, const rpc::Procedure& procedure, const Request& in, const Reply& out)
{
    const VEV_PORT port =
        procedure.owner.id == kCurrentAgent.id ? server : wire::WithNumber(server, procedure.owner.id);
    return rpc::Call(port, procedure, in, out);
}

using Location = base::FixedString<16>;

/// The locale in which names and texts are asked for. Empty when it is not known; the server then sends keys.
Location WorkstationLocation();

} // namespace nsm
