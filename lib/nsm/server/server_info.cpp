#include "lib/nsm/older/older_agent.h"
#include "lib/nsm/older/protocols.h"
#include "lib/nsm/query.h"
#include "lib/nsm/reply_fields.h"
#include "lib/nsm/server/configuration_items.h"
#include "orvex/convert.h"

namespace wire {

void Fields(auto& io, Record<VEV_SVR_PROTOCOL> auto& protocol)
{
    io(protocol.id, protocol.name);
}

void Fields(auto& io, Record<VEV_SVR_SERVICE> auto& service)
{
    io(service.name, service.type);
}

} // namespace wire

namespace nsm {
namespace {

constexpr rpc::Procedure kGetIdentity{kCurrentAgent, 0, 75_ticks};
constexpr rpc::Procedure kGetSetting{kCurrentAgent, 1, 75_ticks};
constexpr rpc::Procedure kGetDescription{kServerService, 6, 900_ticks};
constexpr rpc::Procedure kListServices{kServerService, 33, 900_ticks};
constexpr rpc::Procedure kGetRevision{kServerService, 39, 900_ticks};

constexpr size_t kServicesPerPage = 14;
/// What an agent answers that does not count processors, because its server can have only one.
constexpr Status kUnknownSetting = 7003;

enum Setting : uint16_t {
    kKernelTables = 1,
    kCache = 2,
    kProtocolFamilies = 3,
    kProcessors = 4,
};

template <typename... Field>
Status AskSetting(Query& query, Setting setting, Field&&... fields)
{
    return query.Ask(kGetSetting, rpc::In(setting), rpc::Out(Tag(setting), fields...));
}

void ShortenPlatform(VEV_SVR_INFO& info)
{
    const std::string_view platform = info.platform;
    info.platformKind = platform.starts_with("KVS") ? VEV_PLATFORM_KVS : VEV_PLATFORM_OTHER;
    const size_t kept = platform.starts_with("O386") ? 4 : 3;
    std::fill(info.platform + kept, std::end(info.platform), '\0');
}

Status ReadIdentity(Query& query)
{
    VEV_SVR_INFO info{};
    if (const Status status = query.answer.Need(sizeof info))
        return status;
    if (const Status status = query.Ask(
            kGetIdentity, rpc::In(),
            rpc::Out(info.name, wire::Unused{2}, info.network, wire::Unused{4}, info.processorType, wire::Unused{2},
                     info.platform, wire::Unused{4}, wire::kUnusedText, info.revision, info.revisionText, info.opaque2,
                     info.opaqueText, info.opaque3, info.opaqueText2, info.opaque, info.opaque5, info.opaque4)))
        return status;
    ShortenPlatform(info);
    return query.answer.GiveRecord(info);
}

Status ReadOlderIdentity(Query& query)
{
    VEV_SVR_INFO_1 info{};
    if (const Status status = query.answer.Need(sizeof info))
        return status;
    if (const Status status = CallAgent(query.server, kGetRevision, rpc::In(),
                                        rpc::Out(info.name, info.revision, wire::kUnusedText, info.network)))
        return status;
    if (const Status status = CallAgent(query.server, kGetDescription, rpc::In(),
                                        rpc::Out(wire::kUnusedText, wire::Unused{4}, info.opaque)))
        return status;
    VevConvRevToAscii(info.revision, info.revisionText);
    return query.answer.GiveRecord(info);
}

Status ReadCache(Query& query)
{
    VEV_SVR_CACHE_INFO cache{};
    if (const Status status = query.answer.Need(sizeof cache))
        return status;
    if (const Status status = AskSetting(query, kCache, cache.totalKb, cache.bufferKb))
        return status;
    return query.answer.GiveRecord(cache);
}

Status ReadOlderCache(Query& query)
{
    OlderFileSystem fileSystem{};
    if (const Status status = query.answer.Need(sizeof fileSystem.cache))
        return status;
    if (const Status status = ReadOlderFileSystem(query.server, fileSystem))
        return status;
    return query.answer.GiveRecord(fileSystem.cache);
}

struct KernelReply {
    VEV_SVR_KERNEL_INFO kernel{.format = kKernelTables};

    void ReadFrom(wire::Reader& reader)
    {
        // Some agents let the reply's tag serve as the record's first word.
        if (reader.Remaining() >= sizeof kernel)
            reader(kernel.format);
        reader(kernel.opaque, kernel.inodes, kernel.openFiles, kernel.opaque2, kernel.processes, kernel.opaque3,
               kernel.processSpaceKb, kernel.swapBlocks);
    }
};

Status ReadKernel(Query& query)
{
    KernelReply reply;
    if (const Status status = query.answer.Need(sizeof reply.kernel))
        return status;
    if (const Status status = AskSetting(query, kKernelTables, reply))
        return status;
    return query.answer.GiveRecord(reply.kernel);
}

struct Family {
    VEV_SVR_FAMILY entry;
    std::vector<VEV_SVR_PROTOCOL> protocols;

    void ReadFrom(wire::Reader& reader) { reader(entry.id, entry.name, wire::List(protocols)); }
};

Status GiveFamilies(const Answer& answer, VEV_SVR_PROTOCOL_INFO head, const std::vector<Family>& families)
{
    const size_t protocolsStart = sizeof head + families.size() * sizeof(VEV_SVR_FAMILY);
    std::vector<VEV_SVR_FAMILY> entries;
    std::vector<VEV_SVR_PROTOCOL> protocols;
    const auto protocolsEnd = [&] { return protocolsStart + protocols.size() * sizeof(VEV_SVR_PROTOCOL); };
    for (const Family& family : families) {
        VEV_SVR_FAMILY& entry = entries.emplace_back(family.entry);
        entry.protocolCount = family.protocols.size();
        entry.protocols = answer.At<VEV_SVR_PROTOCOL>(protocolsEnd());
        protocols.insert(protocols.end(), family.protocols.begin(), family.protocols.end());
    }
    if (const Status status = answer.Need(protocolsEnd()))
        return status;

    head.familyCount = entries.size();
    head.families = answer.At<VEV_SVR_FAMILY>(sizeof head);
    answer.Write(0, head);
    answer.WriteEach(sizeof head, entries);
    answer.WriteEach(protocolsStart, protocols);
    return VEV_OK;
}

Status ReadFamilies(Query& query)
{
    VEV_SVR_PROTOCOL_INFO head{};
    std::vector<Family> families;
    if (const Status status = AskSetting(query, kProtocolFamilies, head.opaque, head.opaque2, wire::List(families)))
        return status;
    return GiveFamilies(query.answer, head, families);
}

Family OlderFamily(uint16_t id, bool serverToServer)
{
    Family family{{id}};
    base::CopyText(family.entry.name, OlderFamilyName(id));
    for (const OlderProtocol& protocol : kOlderProtocols) {
        if (protocol.family == id && (serverToServer || protocol.interfaceType != kServerToServerInterface))
            base::CopyText(family.protocols.emplace_back(protocol.id).name, protocol.name);
    }
    return family;
}

Status ReadOlderFamilies(Query& query)
{
    std::vector<OlderInterface> interfaces;
    if (const Status status = ReadOlderInterfaces(query.server, interfaces))
        return status;
    OlderResources resources{};
    if (const Status status = ReadOlderResources(query.server, resources))
        return status;

    const auto has = [&](int16_t type) { return std::ranges::count(interfaces, type, &OlderInterface::type) > 0; };
    std::vector families{OlderFamily(VEV_PSTK_FAMILY_ORVEX, has(kServerToServerInterface))};
    if (has(kTcpIpMarker) || has(kIpCounters))
        families.push_back(OlderFamily(VEV_PSTK_FAMILY_TCPIP, false));
    return GiveFamilies(query.answer, {resources.total, resources.first}, families);
}

Status ReadServices(Query& query)
{
    std::vector<VEV_SVR_SERVICE> services;
    if (const Status status = CallAgent(query.server, kListServices, rpc::In(query.cursor),
                                        rpc::Out(query.nextCursor, wire::List(services, kServicesPerPage))))
        return status;
    return query.answer.GiveList(services);
}

Status ReadItems(Query& query, uint16_t infoClass)
{
    ConfigurationItems items;
    if (const Status status = ReadConfigurationItems(query.server, items))
        return status;

    std::vector<VEV_SVR_ITEM> entries;
    const auto add = [&](std::string_view name, uint16_t value) {
        base::CopyText(entries.emplace_back(VEV_SVR_ITEM{.value = value}).name, name);
    };
    if (infoClass == VEV_SVR_INFO_SIZED_ITEMS) {
        for (const auto& item : items.sized)
            add(item.name, item.first / 1024);
    } else {
        for (const auto& item : items.counted) {
            if (item.second != 0)
                add(item.name, item.first);
        }
    }
    return query.answer.GiveList(entries);
}

Status ReadProcessors(Query& query)
{
    uint16_t count = 1;
    if (!query.answer.Holds(sizeof count))
        return query.answer.Need(sizeof count);
    if (const Status status = AskSetting(query, kProcessors, count); status != VEV_OK && status != kUnknownSetting)
        return status;
    query.answer.Write(0, count);
    return VEV_OK;
}

Status ReadInfo(Query& query, uint16_t infoClass)
{
    switch (infoClass) {
    case VEV_SVR_INFO_IDENTITY:
        return ReadAtEitherLevel(query, ReadIdentity, ReadOlderIdentity);
    case VEV_SVR_INFO_CACHE:
        return ReadAtEitherLevel(query, ReadCache, ReadOlderCache);
    case VEV_SVR_INFO_KERNEL:
        return ReadAtEitherLevel(query, ReadKernel, NoOlderForm);
    case VEV_SVR_INFO_PROTOCOLS:
        return ReadAtEitherLevel(query, ReadFamilies, ReadOlderFamilies);
    case VEV_SVR_INFO_SERVICES:
        return ReadServices(query);
    case VEV_SVR_INFO_SIZED_ITEMS:
    case VEV_SVR_INFO_COUNTED_ITEMS:
        return ReadItems(query, infoClass);
    case VEV_SVR_INFO_PROCESSORS:
        return ReadAtEitherLevel(query, ReadProcessors, NoOlderForm);
    default:
        return VEV_NSM_UNKNOWN_SELECTOR;
    }
}

} // namespace
} // namespace nsm

VEV_STATUS WINAPI VevGetSvrInfo(uint32_t* level, const VEV_NSM_SERVER* server, const uint16_t* infoClass, void* buffer,
                                uint16_t size, uint16_t* needed, uint32_t* cursor)
{
    return nsm::RunServerQuery({level, server, infoClass, buffer, size, needed, cursor}, VEV_NSM_LEVEL_CURRENT,
                               [&](nsm::Query& query) { return nsm::ReadInfo(query, *infoClass); });
}
