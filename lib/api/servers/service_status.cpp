// What a service and its server report about it.

#include "lib/api/servers/service_control.h"
#include "orvex/rpc.h"

namespace api {
namespace {

constexpr rpc::Procedure kFields{kServerService, 8, 900_ticks};
constexpr rpc::Procedure kOptions{kServerService, 30, 900_ticks};

constexpr rpc::Interface kServiceItself{VEV_RPC_STATUS_INTERFACE};
constexpr rpc::Procedure kUsers{kServiceItself, 245, 75_ticks};
constexpr rpc::Procedure kStatus{kServiceItself, 246, 75_ticks};
constexpr rpc::Procedure kOldUsers{kServiceItself, 252, 75_ticks};
constexpr rpc::Procedure kOldStatus{kServiceItself, 253, 75_ticks};

/// Asks the service itself, with its name in front of the request, by the older procedure where it lacks the newer.
template <typename Request, typename Answer>
Status AskService(const VEV_PORT& port, const char* name, const rpc::Procedure& newer, const rpc::Procedure& older,
                  const Request& in, const Answer& out)
{
    Name service;
    if (const Status status = TakeName(nullptr, name, service))
        return status;
    Convert(VEV_CHARSET_LATIN1, Conversion::ToAscii, service.data());
    const Status status = rpc::Call(port, newer, rpc::In(service, in), out);
    return status == VEV_NO_SUCH_PROCEDURE ? rpc::Call(port, older, rpc::In(service, in), out) : status;
}

} // namespace
} // namespace api

using namespace api;

VEV_STATUS WINAPI VevGetSvcFields(VEV_DV_SESS* session, const char* name, char* program, uint16_t* size,
                                  VEV_FIELD_LIST* fields)
{
    ServiceControl control;
    uint16_t nameSize = Name::kSize;
    if (const Status status = VevFormatSDvName(session, name, control.service.data(), &nameSize))
        return status;
    ServerName server;
    if (const Status status = ReadServer(session, control.service.c_str(), server))
        return status;
    if (const Status status = control.Address(session, server.c_str()))
        return status;

    Convert(session, Conversion::ToAscii, control.service.data());
    ProgramName programName;
    VEV_FIELD_LIST dropped;
    VEV_FIELD_LIST& list = fields ? *fields : dropped;
    if (const Status status = rpc::Call(control.server, kFields, rpc::In(control.service),
                                        rpc::Out(programName, wire::CountedArray(list.count, list.fields))))
        return status;
    return GiveText(programName, program, size, VEV_OK);
}

VEV_STATUS WINAPI VevGetSvcOptions(const VEV_PORT* port, const char* name, uint16_t* options)
{
    constexpr size_t kNameLimit = 80;
    if (!port || !name || !options)
        return VEV_NO_DESTINATION;
    return rpc::Call(*port, kOptions, rpc::In(wire::Text(name, kNameLimit)), rpc::Out(*options));
}

VEV_STATUS WINAPI VevGetSvcStatus(const VEV_PORT* port, const char* name, VEV_SVC_STATUS* status)
{
    if (!port || !status)
        return VEV_NO_DESTINATION;
    return AskService(*port, name, kStatus, kOldStatus, rpc::In(),
                      rpc::Out(status->name, status->type, status->text, status->activeUsers, status->totalUsers,
                               status->startTime, status->state));
}

VEV_STATUS WINAPI VevGetSvcUsers(const VEV_PORT* port, const char* name, uint32_t* cursor, VEV_FIELD_LIST* users)
{
    if (!port || !cursor || !users)
        return VEV_NO_DESTINATION;
    uint32_t next = 0;
    std::vector<Name> names;
    if (const Status status = AskService(*port, name, kUsers, kOldUsers, rpc::In(*cursor),
                                         rpc::Out(next, wire::List(names, VEV_SVC_USERS_PER_CALL))))
        return status;
    *cursor = next;
    users->count = 0;
    for (const Name& user : names)
        base::CopyText(users->fields[users->count++], user);
    return VEV_OK;
}
