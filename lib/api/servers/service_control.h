// The server's side of a service: what an administrator has the server service do with it.
#pragma once

#include "lib/api/servers/server_service.h"
#include "orvex/services.h"

namespace api {

using ProgramName = base::FixedString<VEV_PROGRAM_NAME_SIZE>;

struct ServiceControl {
    VEV_PORT server = wire::kNullPort;
    VEV_NONCE administrator{};
    Name service;

    /// Turns to the server service of a named server.
    Status Address(VEV_DV_SESS* session, const char* serverName);

    /// VEV_SVC_EXISTS when the server has the service already. `fields` may be null.
    Status Create(const Password& password, const ProgramName& program, const VEV_FIELD_LIST* fields) const;
    /// In place of the one that the server has.
    Status CreateAnew(const Password& password, const ProgramName& program, const VEV_FIELD_LIST* fields) const;
    Status Command(uint16_t command) const;
    /// A service that is not there counts as deleted.
    Status StopAndDelete() const;
};

/// The server that a service's directory object names.
Status ReadServer(VEV_DV_SESS* session, const char* name, ServerName& server, uint16_t* type = nullptr);

/// The program with which a server runs services of a type, and the port of that server's server service.
Status FindProgram(const VEV_DV_SESS& session, const char* server, uint16_t type, ProgramName& program, VEV_PORT& port);

/// A fresh password with which a service proves itself to the directory.
Status MakeServicePassword(Password& password);

} // namespace api
