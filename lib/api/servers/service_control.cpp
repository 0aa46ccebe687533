#include "lib/api/servers/service_control.h"

#include "lib/api/directory/session.h"
#include "orvex/rpc.h"

#include <windows.h>

#include <ntsecapi.h>

namespace api {
namespace {

constexpr rpc::Procedure kCreateService{kServerService, 21, 1200_ticks};
constexpr rpc::Procedure kDeleteService{kServerService, 22, 900_ticks};
constexpr rpc::Procedure kAdminCommand{kServerService, 23, 900_ticks};

/// Whether a service is known to be in the state that a command leads to.
bool HasObeyed(const Name& service, uint16_t command)
{
    TemporarySession session;
    VEV_PORT port;
    if (VevGetSRpcPort(session.Get(), service.c_str(), &port, nullptr, nullptr) || port == wire::kNullPort)
        return false;
    VEV_SVC_STATUS report{};
    const Status status = VevGetSvcStatus(&port, service.c_str(), &report);
    const bool isStopped =
        report.startTime == 0 || (report.state == VEV_SVC_STOPPED && report.type != VEV_SVC_TYPE_PRINT);
    if (command == VEV_COMMAND_STOP)
        return status == VEV_NO_SUCH_PORT || (status == VEV_OK && isStopped);
    return command == VEV_COMMAND_START && status == VEV_OK && !isStopped;
}

} // namespace

Status ServiceControl::Address(VEV_DV_SESS* session, const char* serverName)
{
    return VevCreateSSvrWkp(session, serverName, VEV_SERVICE_SERVER, &server);
}

Status ServiceControl::Create(const Password& password, const ProgramName& program, const VEV_FIELD_LIST* fields) const
{
    static constexpr VEV_FIELD_LIST kNoFields{};
    const VEV_FIELD_LIST& list = fields ? *fields : kNoFields;
    return rpc::Call(server, kCreateService,
                     rpc::In(administrator, service, password, program, wire::CountedArray(list.count, list.fields)));
}

Status ServiceControl::CreateAnew(const Password& password, const ProgramName& program,
                                  const VEV_FIELD_LIST* fields) const
{
    const Status status = StopAndDelete();
    return status ? status : Create(password, program, fields);
}

Status ServiceControl::Command(uint16_t command) const
{
    const Status status = rpc::Call(server, kAdminCommand, rpc::In(administrator, service, command));
    // Perhaps only the answer was lost.
    return wire::MayBeDone(status) && HasObeyed(service, command) ? VEV_OK : status;
}

Status ServiceControl::StopAndDelete() const
{
    // A refusal to stop may only mean that the service is not running; the deletion decides.
    if (const Status status = Command(VEV_COMMAND_STOP); wire::IsOutage(status))
        return status;
    const auto remove = [&] { return rpc::Call(server, kDeleteService, rpc::In(administrator, service)); };
    const Status first = remove();
    const Status status = wire::MayBeDone(first) ? remove() : first;
    if (status == VEV_SVC_NOT_FOUND)
        return VEV_OK;
    return wire::IsOutage(status) ? first : status;
}

Status ReadServer(VEV_DV_SESS* session, const char* name, ServerName& server, uint16_t* type)
{
    uint16_t size = ServerName::kSize;
    return VevGetSDvSvc(session, name, nullptr, nullptr, server.data(), &size, type);
}

Status FindProgram(const VEV_DV_SESS& session, const char* server, uint16_t type, ProgramName& program, VEV_PORT& port)
{
    TemporarySession own(session.option);
    uint16_t first = 1;
    VEV_PROG_ENUM state;
    VEV_PROG_DESC candidate;
    do {
        if (const Status status = VevGetSvrPrograms(own.Get(), server, &first, &state, &candidate))
            return status;
        if (candidate.type == 0)
            return VEV_SVC_NO_PROGRAM;
    } while (candidate.type != type);
    program = candidate.name;
    port = state.port;
    return VEV_OK;
}

Status MakeServicePassword(Password& password)
{
    uint8_t secret[6];
    const base::WipeOnExit wipe(secret);
    if (!RtlGenRandom(secret, sizeof secret))
        return VEV_SVC_NO_MEMORY;
    password = {};
    char* letter = password.data();
    for (const uint8_t byte : secret) {
        *letter++ = static_cast<char>('j' + (byte >> 4));
        *letter++ = static_cast<char>('a' + (byte & 0xF));
    }
    return VEV_OK;
}

} // namespace api
