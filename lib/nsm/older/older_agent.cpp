#include "lib/nsm/older/older_agent.h"

#include "lib/nsm/older/interface_types.h"

namespace nsm {
namespace {

constexpr rpc::Procedure kGetTcpIpCounters{kOlderAgent, 15, 75_ticks};
constexpr rpc::Procedure kGetFirstInterfaces{kOlderAgent, 16, 75_ticks};
constexpr rpc::Procedure kGetResources{kOlderAgent, 17, 75_ticks};
constexpr rpc::Procedure kGetFileSystem{kOlderAgent, 18, 75_ticks};
constexpr rpc::Procedure kGetInterfaces{kOlderAgent, 26, 75_ticks};

constexpr size_t kMostRecordsInOneReply = 20;
constexpr int kMostPieces = 50;

void ReadCounters(wire::Reader& reader, OlderInterface& record)
{
    reader(record.counterCount, record.counters);
    if (record.counterCount > std::size(record.counters))
        reader.Fail();
}

struct TcpIpRecord : OlderInterface {
    void ReadFrom(wire::Reader& reader)
    {
        reader(wire::Unused{1}, type);
        ReadCounters(reader, *this);
    }
};

Status ReadInterfacesInPieces(const VEV_PORT& server, std::vector<OlderInterface>& interfaces)
{
    uint16_t start = 0;
    for (int i = 0; i < kMostPieces; ++i) {
        std::vector<OlderInterface> piece;
        if (const Status status =
                CallAgent(server, kGetInterfaces, rpc::In(start), rpc::Out(wire::Unused{7}, wire::List(piece), start)))
            return status;
        interfaces.insert(interfaces.end(), piece.begin(), piece.end());
        if (start == 0)
            break;
    }
    return VEV_OK;
}

} // namespace

Status ReadOlderResources(const VEV_PORT& server, OlderResources& resources)
{
    return CallAgent(server, kGetResources, rpc::In(),
                     rpc::Out(resources.total, resources.first, resources.bufferUse, resources.sppCounters,
                              resources.sixth, resources.seventh, resources.eighth));
}

Status ReadOlderFileSystem(const VEV_PORT& server, OlderFileSystem& fileSystem)
{
    auto& [cache, files] = fileSystem;
    return CallAgent(server, kGetFileSystem, rpc::In(),
                     rpc::Out(wire::As<uint16_t>(cache.totalKb), cache.bufferKb, files.maxOpenFiles, files.openFiles,
                              files.recordLocks, files.maxOpens, files.opens, files.cacheHitPercent, files.cacheMisses,
                              files.maxRecordLocks));
}

void OlderInterface::ReadFrom(wire::Reader& reader)
{
    reader(address, addressLength, type, slot, line);
    ReadCounters(reader, *this);
    if (IsSerialType(type)) {
        address[0] = static_cast<uint8_t>(slot);
        slot = address[5];
    }
}

Status ReadOlderInterfaces(const VEV_PORT& server, std::vector<OlderInterface>& interfaces)
{
    const Status status = ReadInterfacesInPieces(server, interfaces);
    if (status != VEV_NO_SUCH_PROCEDURE)
        return status;
    return CallAgent(server, kGetFirstInterfaces, rpc::In(), rpc::Out(wire::List(interfaces, kMostRecordsInOneReply)));
}

Status ReadOlderTcpIpCounters(const VEV_PORT& server, std::vector<OlderInterface>& interfaces)
{
    std::vector<TcpIpRecord> records;
    const Status status =
        CallAgent(server, kGetTcpIpCounters, rpc::In(), rpc::Out(wire::List(records, kMostRecordsInOneReply)));
    interfaces.assign(records.begin(), records.end());
    return status;
}

} // namespace nsm
