#include "orvex/services.h"
#include "lib/nsm/query.h"
#include "lib/nsm/values.h"
#include "orvex/management_services.h"
#include "orvex/rpc.h"
#include "orvex/workstation.h"

namespace wire {

void Fields(auto& io, Record<VEV_SVC_STATS> auto& service)
{
    io(service.name, service.messagesIn, service.messagesOut, service.localMessagesIn, service.localMessagesOut,
       service.cpuSeconds, service.pages, service.sockets, service.connections, service.startTime);
}

void Fields(auto& io, Record<VEV_SVC_STATS_1> auto& service)
{
    io(service.name, service.counters[1], service.counters[0], service.counters[2], service.counters[3]);
}

} // namespace wire

namespace nsm {
namespace {

constexpr rpc::Interface kServiceAttributes{9007};

constexpr rpc::Procedure kGetServiceStatistics{kServerService, 46, 900_ticks};
constexpr rpc::Procedure kGetOlderServiceStatistics{kOlderAgent, 6, 75_ticks};
constexpr rpc::Procedure kListUsers{{VEV_RPC_STATUS_INTERFACE}, 245, 75_ticks};
constexpr rpc::Procedure kGetAttributes{kServiceAttributes, 243, 75_ticks};
constexpr rpc::Procedure kSetAttributes{kServiceAttributes, 244, 75_ticks};

constexpr size_t kServicesPerPage = 14;
constexpr size_t kMostOlderServices = 40;
constexpr size_t kMostPackedBytes = 1024;

using Name = base::FixedString<VEV_NAME_SIZE>;

Name ServiceOf(const VEV_SVC_SELECTOR& selector)
{
    return base::TextIn(selector.service);
}

Status FindSelected(const VEV_SVC_SELECTOR& selector, VEV_PORT& port)
{
    const Name service = ServiceOf(selector);
    return service.empty() ? VEV_NSM_NO_SUCH_SERVICE : FindService(service.c_str(), port);
}

Status AsUnsupported(Status status)
{
    return status == VEV_NO_SUCH_PROCEDURE ? VEV_NSM_NOT_SUPPORTED : status;
}

/// The designated server or, failing that, the one on which the selector's service runs.
Status FindServer(const VEV_NSM_SERVER* server, const VEV_SVC_SELECTOR& selector, VEV_PORT& port)
{
    constexpr uint16_t kFirstWorkstationSubnetwork = 0x8000;

    if (const Status status = FindAgent(server, port); status != VEV_NSM_BAD_SERVER)
        return status;
    if (const Status status = FindSelected(selector, port))
        return status;
    const uint16_t subnetwork = wire::AddressOf(port).subnetwork;
    const bool onServer = subnetwork < kFirstWorkstationSubnetwork || subnetwork == wire::kEverySubnetwork;
    return onServer ? VEV_OK : VEV_NSM_NOT_AT_THIS_LEVEL;
}

Status ReadAllServices(Query& query)
{
    std::vector<VEV_SVC_STATS> services;
    if (const Status status = CallAgent(query.server, kGetServiceStatistics, rpc::In(query.cursor),
                                        rpc::Out(query.nextCursor, wire::List(services, kServicesPerPage))))
        return status;
    return query.answer.GiveList(services);
}

Status ReadOlderServices(Query& query, const VEV_SVC_SELECTOR& selector)
{
    query.answer.Need(0);
    std::vector<VEV_SVC_STATS_1> services;
    if (const Status status = CallAgent(query.server, kGetOlderServiceStatistics, rpc::In(),
                                        rpc::Out(wire::List(services, kMostOlderServices))))
        return status;
    const Name wanted = ServiceOf(selector);
    if (wanted.empty())
        return query.answer.GiveList(services);
    const auto found =
        std::ranges::find_if(services, [&](const auto& service) { return base::EqualsNoCase(service.name, wanted); });
    return found == services.end() ? VEV_NSM_NO_SUCH_SERVICE : query.answer.GiveList(std::vector{*found});
}

Status ReadStatus(Query& query, const VEV_PORT& port, const Name& service)
{
    constexpr size_t kWithoutState = offsetof(VEV_SVC_STATUS, state);
    VEV_SVC_STATUS record{};
    if (const Status status = VevGetSvcStatus(&port, service.c_str(), &record))
        return status;
    query.answer.WriteBytes(0, &record, kWithoutState);
    return query.answer.Need(kWithoutState);
}

Status ReadUsers(Query& query, const VEV_PORT& port, const Name& service)
{
    std::vector<Name> users;
    if (const Status status = rpc::Call(port, kListUsers, rpc::In(service, query.cursor),
                                        rpc::Out(query.nextCursor, wire::List(users, VEV_SVC_USERS_PER_CALL))))
        return status;
    return query.answer.GiveList(users);
}

void ReadEntry(wire::Reader& reader, const Wording& wording, VEV_SVC_ATTR_DESC& entry)
{
    reader(entry.id);
    base::CopyText(entry.name, wording.Translate(reader.TakeText(), sizeof entry.name));
    reader(entry.type, entry.length);
}

void ReadEntry(wire::Reader& reader, const Wording&, VEV_SVC_ATTR_VALUE& entry)
{
    reader(entry.id, entry.type, entry.length);
    const Value value = ReadValue(reader, entry.type);
    if (value.form.size() > sizeof entry.value)
        return reader.Fail();
    std::ranges::copy(value.form, entry.value);
}

template <typename Entry>
Status ReadAttributes(Query& query, const VEV_PORT& port, uint16_t kind, std::span<const uint32_t> ids,
                      const Location& location)
{
    wire::Bytes block;
    Wording wording;
    if (const Status status = rpc::Call(port, kGetAttributes, rpc::In(kind, wire::List(ids), location),
                                        rpc::Out(wire::List(block), wording.locale)))
        return status;
    wire::Reader reader(block);
    std::vector<Entry> entries;
    while (reader.Remaining() > 0)
        ReadEntry(reader, wording, entries.emplace_back());
    if (!reader.Ok())
        return VEV_BAD_MESSAGE;
    query.answer.WriteList(entries);
    return query.answer.Need(sizeof(VEV_NSM_LIST) + entries.size() * sizeof(Entry));
}

Status ReadOneService(Query& query, const VEV_PORT& port, const VEV_SVC_SELECTOR& selector)
{
    switch (selector.kind) {
    case VEV_SVC_STATS_STATUS:
        return ReadStatus(query, port, ServiceOf(selector));
    case VEV_SVC_STATS_USERS:
        return ReadUsers(query, port, ServiceOf(selector));
    case VEV_SVC_STATS_ATTRIBUTES:
        return ReadAttributes<VEV_SVC_ATTR_DESC>(query, port, selector.kind, {}, WorkstationLocation());
    case VEV_SVC_STATS_VALUES:
        if (selector.idCount > 0 && !selector.ids)
            return VEV_BAD_ARGUMENT;
        return ReadAttributes<VEV_SVC_ATTR_VALUE>(query, port, selector.kind, {selector.ids, selector.idCount}, "USA");
    default:
        return VEV_NSM_UNKNOWN_CLASS;
    }
}

Status ReadServiceStatistics(Query& query, const VEV_NSM_SERVER* server, const VEV_SVC_SELECTOR& selector)
{
    if (selector.kind == VEV_SVC_STATS_ALL) {
        if (const Status status = FindServer(server, selector, query.server))
            return status;
        const auto readOlder = [&](Query& older) { return ReadOlderServices(older, selector); };
        return ReadAtEitherLevel(query, ReadAllServices, readOlder, VEV_NO_SUCH_PROCEDURE);
    }

    VEV_PORT port;
    if (const Status status = FindSelected(selector, port))
        return status;
    if (query.level == VEV_NSM_LEVEL_OLDER) {
        query.answer.Need(0);
        return VEV_NSM_UNKNOWN_CLASS;
    }
    return AsUnsupported(ReadOneService(query, port, selector));
}

Status SetAttributes(const VEV_PORT& port, std::span<const VEV_SVC_ATTR_VALUE> attributes)
{
    VEV_NONCE nonce;
    if (const Status status = VevGetNonce(&nonce))
        return status;
    if (attributes.empty())
        return VEV_OK;

    std::vector<uint32_t> ids;
    wire::Writer values;
    for (const VEV_SVC_ATTR_VALUE& attribute : attributes) {
        ids.push_back(attribute.id);
        WriteValue(values, attribute.type, attribute.value);
    }
    // The values travel without their ids, so one that is left out would move the rest to other attributes.
    if (!values.Ok())
        return VEV_BAD_MESSAGE;
    return AsUnsupported(rpc::Call(port, kSetAttributes,
                                   rpc::In(nonce, wire::List(ids), wire::List(values.Written(), kMostPackedBytes))));
}

} // namespace
} // namespace nsm

VEV_STATUS WINAPI VevGetSvcStats(uint32_t* level, const VEV_NSM_SERVER* server, const VEV_SVC_SELECTOR* selector,
                                 void* buffer, uint16_t size, uint16_t* needed, uint32_t* cursor)
{
    return nsm::RunQuery({level, server, selector, buffer, size, needed, cursor}, VEV_NSM_LEVEL_CURRENT,
                         [&](nsm::Query& query) { return nsm::ReadServiceStatistics(query, server, *selector); });
}

VEV_STATUS WINAPI VevSetSvcAttr(const uint32_t* level, const void*, const VEV_SVC_SELECTOR* selector,
                                const VEV_NSM_LIST* attributes, uint32_t)
{
    if (!nsm::IsOnlyLevel(level))
        return VEV_NSM_BAD_LEVEL;
    if (!selector || !attributes || (attributes->count > 0 && !attributes->entries))
        return VEV_BAD_ARGUMENT;
    if (selector->kind != VEV_SVC_STATS_VALUES)
        return VEV_NSM_UNKNOWN_CLASS;
    if (attributes->count > VEV_SVC_MAX_ATTRIBUTES)
        return VEV_NSM_TOO_MANY_ATTRIBUTES;
    VEV_PORT port;
    if (const Status status = nsm::FindSelected(*selector, port))
        return status;
    const std::span entries(static_cast<const VEV_SVC_ATTR_VALUE*>(attributes->entries), attributes->count);
    return Guarded([&] { return nsm::SetAttributes(port, entries); }, VEV_NSM_NO_MEMORY);
}
