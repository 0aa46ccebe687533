// A server's programs and services, fetched in batches and handed out one by one.

#include "lib/api/servers/netware_gateway.h"
#include "orvex/rpc.h"
#include "orvex/servers.h"

namespace wire {

void Fields(auto& io, Record<VEV_PROG_DESC> auto& program)
{
    io(program.name, program.description, program.type, program.flags, program.text);
}

void Fields(auto& io, Record<VEV_SVC_ENTRY> auto& service)
{
    io(service.name, service.type);
}

} // namespace wire

namespace api {
namespace {

constexpr rpc::Procedure kPrograms{kServerService, 5, 900_ticks};
constexpr rpc::Procedure kServices{kServerService, 33, 900_ticks};
constexpr rpc::Procedure kNetWarePrograms{kNetWareGateway, 4, 75_ticks};
constexpr rpc::Procedure kNetWareServices{kNetWareGateway, 6, 75_ticks};

/// The types of the programs that are part of the server itself.
constexpr uint16_t kSystemProgramTypes[] = {1, 5, 16, 17, 19};

bool GoesThroughGateway(const rpc::Procedure& procedure)
{
    return procedure.owner.id == kNetWareGateway.id;
}

template <typename State>
Status Restart(const rpc::Procedure& procedure, VEV_DV_SESS* session, const char* server, State& state)
{
    state = {};
    const Status status = GoesThroughGateway(procedure)
                              ? FindGateway(session, server, state.port)
                              : VevCreateSSvrWkp(session, server, VEV_SERVICE_SERVER, &state.port);
    state.ended = status != VEV_OK;
    return status;
}

template <typename State>
Status FetchBatch(const rpc::Procedure& procedure, State& state)
{
    const wire::Unused prefix = GoesThroughGateway(procedure) ? kGatewayPrefix : wire::Unused{0};
    State next{.port = state.port};
    if (const Status status = rpc::Call(state.port, procedure, rpc::In(prefix, state.cursor),
                                        rpc::Out(next.cursor, wire::CountedArray(next.count, next.entries))))
        return status;
    next.ended = next.cursor == 0 || next.count == 0;
    state = next;
    return VEV_OK;
}

template <typename State, typename Entry>
Status NextEntry(const rpc::Procedure& procedure, VEV_DV_SESS* session, const char* server, uint16_t* first,
                 State* state, Entry* entry)
{
    if (!session || !server || !first || !state || !entry)
        return VEV_NO_DESTINATION;
    if (*first) {
        if (const Status status = Restart(procedure, session, server, *state))
            return status;
        *first = 0;
    }
    if (state->index >= state->count && !state->ended) {
        if (const Status status = FetchBatch(procedure, *state))
            return status;
    }
    const bool held = state->index < std::min<size_t>(state->count, std::size(state->entries));
    *entry = held ? state->entries[state->index++] : Entry{};
    return VEV_OK;
}

Status NextService(const rpc::Procedure& procedure, VEV_DV_SESS* session, const char* server, uint16_t* first,
                   VEV_SVC_ENUM* state, VEV_SVC_ENTRY* service)
{
    if (const Status status = NextEntry(procedure, session, server, first, state, service))
        return status;
    Convert(session, Conversion::FromLatin1, service->name);
    return VEV_OK;
}

} // namespace
} // namespace api

using namespace api;

VEV_STATUS WINAPI VevGetSvrPrograms(VEV_DV_SESS* session, const char* server, uint16_t* first, VEV_PROG_ENUM* state,
                                    VEV_PROG_DESC* program)
{
    Status status;
    do
        status = NextEntry(kPrograms, session, server, first, state, program);
    while (status == VEV_OK && std::ranges::count(kSystemProgramTypes, program->type));
    return status;
}

VEV_STATUS WINAPI VevGetSvrSvcs(VEV_DV_SESS* session, const char* server, uint16_t* first, VEV_SVC_ENUM* state,
                                VEV_SVC_ENTRY* service)
{
    return NextService(kServices, session, server, first, state, service);
}

VEV_STATUS WINAPI VevGetNwSvrPrograms(VEV_DV_SESS* session, const VEV_PORT*, const char* server, uint16_t* first,
                                      VEV_PROG_ENUM* state, VEV_PROG_DESC* program)
{
    return NextEntry(kNetWarePrograms, session, server, first, state, program);
}

VEV_STATUS WINAPI VevGetNwSvrSvcs(VEV_DV_SESS* session, const VEV_PORT*, const char* server, uint16_t* first,
                                  VEV_SVC_ENUM* state, VEV_SVC_ENTRY* service)
{
    return NextService(kNetWareServices, session, server, first, state, service);
}
