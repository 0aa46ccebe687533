// Creating, moving and deleting services. The directory's side is made first and removed last.

#include "lib/api/directory/records.h"
#include "lib/api/servers/service_control.h"
#include "orvex/rpc.h"
#include "orvex/workstation.h"

namespace api {
namespace {

bool IsPcBased(std::string_view server)
{
    return server == VEV_PC_BASED_SERVER;
}

/// The null port when the directory has no entry for the server.
Status ReadServerEntry(VEV_DV_SESS* session, std::string_view server, VEV_PORT& port)
{
    const Status status = VevGetSRpcPort(session, ServerEntryName(server).c_str(), &port, nullptr, nullptr);
    // A server that has not registered its port is there all the same, and cannot be left out.
    if (status == VEV_OK && port == wire::kNullPort)
        return VEV_UNREACHABLE;
    if (!wire::MeansNoObject(status))
        return status;
    port = wire::kNullPort;
    return VEV_OK;
}

Status TakeServer(const VEV_DV_SESS* session, const char* server, ServerName& copy)
{
    return TakeText(session, Conversion::ToAscii, server, copy, VEV_DV_GROUP_TOO_LONG);
}

bool IsFull(const Name& name)
{
    return std::ranges::count(name.View(), '@') == 2;
}

/// Servers know their services by full names only, and one that they do not know counts as deleted.
Status ReadFullName(VEV_DV_SESS* session, Name& service)
{
    StoredRecord stored;
    const Status status = ReadRecord(session, {VEV_CLASS_SERVICE, VEV_RECORD_MAIN, service}, stored);
    if (!status)
        service = stored.fullName;
    return status;
}

Status TakeService(VEV_DV_SESS* session, const char* name, Name& service)
{
    if (const Status status = TakeName(session, name, service))
        return status;
    // One that only its server still has can be found by its full name.
    if (const Status status = ReadFullName(session, service))
        return IsFull(service) && wire::MeansNoObject(status) ? VEV_OK : status;
    Convert(VEV_CHARSET_LATIN1, Conversion::ToAscii, service.data());
    return VEV_OK;
}

/// TakeService, but a full name may not turn to another service, whose nickname it is by now.
Status TakeServiceToCommand(VEV_DV_SESS* session, const char* name, Name& service)
{
    const Status status = TakeName(session, name, service);
    return status || IsFull(service) ? status : TakeService(session, name, service);
}

Status TakeServiceAndNonce(VEV_DV_SESS* session, const char* name, ServiceControl& control)
{
    if (const Status status = TakeService(session, name, control.service))
        return status;
    return VevGetNonce(&control.administrator);
}

struct NewService {
    const char* name;
    const char* description;
    const char* server;
    uint16_t type;
    ProgramName program;
    const VEV_FIELD_LIST* fields;
};

Status MakeRecord(const VEV_DV_SESS* session, const NewService& service, VEV_ASSOC_RECORD& record)
{
    if (std::string_view(service.description).find('"') != std::string_view::npos)
        return VEV_SVC_QUOTE_IN_DESCRIPTION;
    Description description;
    if (const Status status = TakeDescription(session, service.description, description))
        return status;
    ServerName server;
    if (const Status status = TakeServer(session, service.server, server))
        return status;
    record = {.kind = VEV_KIND_SERVICE};
    record.service = {.type = service.type};
    base::CopyText(record.service.description, description);
    base::CopyText(record.service.server, server);
    return VEV_OK;
}

/// Leaves the control's server the null port when the service is to exist in the directory only.
Status ChooseHost(VEV_DV_SESS* session, NewService& service, ServiceControl& control)
{
    if (const Status status = ReadServerEntry(session, service.server, control.server))
        return status;
    if (IsPcBased(service.server))
        control.server = wire::kNullPort;
    if (IsUnset(&control.server) || !service.program.empty())
        return VEV_OK;
    return FindProgram(*session, service.server, service.type, service.program, control.server);
}

Status AddService(VEV_DV_SESS* session, NewService service, ServiceControl& control, bool start)
{
    if (const Status status = ChooseHost(session, service, control))
        return status;
    if (const Status status = TakeNewName(session, service.name, control.service))
        return status;
    VEV_ASSOC_RECORD record;
    if (const Status status = MakeRecord(session, service, record))
        return status;

    Password password;
    const base::WipeOnExit wipe(password);
    if (const Status status = MakeServicePassword(password))
        return status;
    if (const Status status =
            AddRecord(session, {VEV_CLASS_SERVICE, VEV_RECORD_MAIN, control.service}, record, password))
        return status;
    if (IsUnset(&control.server))
        return VEV_OK;
    Status status = IsFull(control.service) ? VEV_OK : ReadFullName(session, control.service);
    if (!status)
        status = control.Create(password, service.program, service.fields);
    // The name was free, so an earlier creation without an answer left this one, with another password.
    if (status == VEV_SVC_EXISTS)
        status = control.CreateAnew(password, service.program, service.fields);
    if (status) {
        // Perhaps only the answer was lost, and another try would find the service where this one put it.
        if (wire::MayBeDone(status))
            control.StopAndDelete();
        VevDeleteSDvSvc(session, service.name);
        return status;
    }
    return start ? control.Command(VEV_COMMAND_START) : VEV_OK;
}

/// The server service where a service's port says that it runs, or the null port.
Status AddressByPort(VEV_DV_SESS* session, ServiceControl& control)
{
    const Status status = VevGetSRpcPort(session, control.service.c_str(), &control.server, nullptr, nullptr);
    control.server = wire::NullIfBlank(control.server);
    if (!IsUnset(&control.server))
        control.server = wire::WithNumber(control.server, VEV_SERVICE_SERVER);
    return status;
}

/// Points the directory's record at the new server and takes the service off the old one, or else changes nothing.
Status LeaveServer(VEV_DV_SESS* session, ServiceControl control, const VEV_ASSOC_RECORD& record,
                   const ServerName& newServer)
{
    const RecordKey key{VEV_CLASS_SERVICE, VEV_RECORD_MAIN, control.service};
    const char* oldServer = record.service.server;
    const bool moves = !base::EqualsNoCase(newServer, oldServer);
    if (moves) {
        VEV_ASSOC_RECORD moved = record;
        base::CopyText(moved.service.server, newServer);
        if (const Status status = ReplaceRecord(session, key, moved))
            return status;
    }
    if (record.service.type == VEV_SVC_TYPE_PC_BASED || (moves && IsPcBased(oldServer)))
        return VEV_OK;
    // A move that broke off has changed the record already, and perhaps left the service where it was.
    Status status = moves ? control.Address(session, oldServer) : AddressByPort(session, control);
    if (status == VEV_OK && !IsUnset(&control.server))
        status = control.StopAndDelete();
    if (status && moves)
        ReplaceRecord(session, key, record);
    return status;
}

Status Recreate(VEV_DV_SESS* session, const char* name, const ServiceControl& control, const ProgramName& program,
                const VEV_FIELD_LIST* fields)
{
    Password password;
    const base::WipeOnExit wipe(password);
    if (const Status status = MakeServicePassword(password))
        return status;
    Status status = control.Create(password, program, fields);
    // The directory has the service on no other server, so this one was left behind.
    if (status == VEV_SVC_EXISTS)
        status = control.CreateAnew(password, program, fields);
    if (status)
        return status;
    return VevSetSPassword(session, name, password.c_str(), kServicePassword);
}

Status RelocateService(VEV_DV_SESS* session, const char* name, const char* server, const VEV_FIELD_LIST* fields,
                       ServiceControl& control, bool start)
{
    if (const Status status = TakeService(session, name, control.service))
        return status;
    VEV_ASSOC_RECORD record;
    if (const Status status = ReadMainRecord(session, VEV_CLASS_SERVICE, control.service, record))
        return status;
    ServerName newServer = record.service.server;
    if (const Status status = server ? TakeServer(session, server, newServer) : VEV_OK)
        return status;
    if (IsPcBased(newServer))
        return LeaveServer(session, control, record, newServer);

    // First of all, so that a move to a server that cannot run the service does not destroy it.
    ProgramName program;
    if (const Status status = FindProgram(*session, newServer.c_str(), record.service.type, program, control.server))
        return status;
    if (const Status status = LeaveServer(session, control, record, newServer))
        return status;
    if (const Status status = Recreate(session, name, control, program, fields))
        return status;
    return start ? control.Command(VEV_COMMAND_START) : VEV_OK;
}

} // namespace
} // namespace api

using namespace api;

VEV_STATUS WINAPI VevAddSvcEx(VEV_DV_SESS* session, const char* name, const char* description, const char* server,
                              uint16_t type, const char* program, const VEV_FIELD_LIST* fields, uint16_t start)
{
    ServiceControl control;
    if (const Status status = VevGetNonce(&control.administrator))
        return status;
    if (!session || !name)
        return VEV_NO_DESTINATION;
    const NewService service{.name = name,
                             .description = description ? description : "",
                             .server = server && type != VEV_SVC_TYPE_PC_BASED ? server : VEV_PC_BASED_SERVER,
                             .type = type,
                             .program = program,
                             .fields = fields};
    return Guarded([&] { return AddService(session, service, control, start); }, VEV_SVC_NO_MEMORY);
}

VEV_STATUS WINAPI VevAddSvc(VEV_DV_SESS* session, const char* name, const char* description, const char* server,
                            uint16_t type, const VEV_FIELD_LIST* fields, uint16_t start)
{
    return VevAddSvcEx(session, name, description, server, type, nullptr, fields, start);
}

VEV_STATUS WINAPI VevRelocateSvc(VEV_DV_SESS* session, const char* name, const char* server,
                                 const VEV_FIELD_LIST* fields, uint16_t start)
{
    ServiceControl control;
    if (const Status status = VevGetNonce(&control.administrator))
        return status;
    if (!session || !name)
        return VEV_NO_DESTINATION;
    return Guarded([&] { return RelocateService(session, name, server, fields, control, start); }, VEV_DV_NO_MEMORY);
}

VEV_STATUS WINAPI VevDeleteSvc(VEV_DV_SESS* session, const char* name)
{
    ServiceControl control;
    if (const Status status = TakeServiceAndNonce(session, name, control))
        return status;
    ServerName server;
    uint16_t type = 0;
    if (const Status status = ReadServer(session, name, server, &type))
        return status;
    if (type != VEV_SVC_TYPE_PC_BASED) {
        if (const Status status = Guarded([&] { return ReadServerEntry(session, server, control.server); }))
            return status;
    }
    if (const Status status = IsUnset(&control.server) ? VEV_OK : control.StopAndDelete())
        return status;
    return VevDeleteSDvSvc(session, name);
}

VEV_STATUS WINAPI VevDeleteSvcOnSvr(VEV_DV_SESS* session, const char* name, const char* server)
{
    ServiceControl control;
    if (const Status status = TakeServiceAndNonce(session, name, control))
        return status;
    ServerName host;
    const Status lookUp = ReadServer(session, name, host);
    if (lookUp != VEV_OK && !(server && wire::MeansNoObject(lookUp)))
        return lookUp;
    if (server) {
        host = server;
        Convert(session, Conversion::ToAscii, host.data());
    }
    if (const Status status = control.Address(session, host.c_str()))
        return status;
    if (const Status status = control.StopAndDelete())
        return status;
    return lookUp == VEV_OK ? VevDeleteSDvSvc(session, name) : VEV_OK;
}

VEV_STATUS WINAPI VevSendSAdminCommand(VEV_DV_SESS* session, const char* name, uint16_t command)
{
    ServiceControl control;
    if (const Status status = TakeServiceToCommand(session, name, control.service))
        return status;
    ServerName server;
    if (const Status status = ReadServer(session, name, server))
        return status;
    if (const Status status = VevGetNonce(&control.administrator))
        return status;
    if (const Status status = control.Address(session, server.c_str()))
        return status;
    return control.Command(command);
}

VEV_STATUS WINAPI VevSendAdminCommand(const char* name, uint16_t command)
{
    return OnImplicitSession(VevSendSAdminCommand, name, command);
}
