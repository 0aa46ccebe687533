#include "lib/nsm/older/older_agent.h"
#include "lib/nsm/server/configuration_items.h"
#include "lib/nsm/statistics_classes.h"

#include <cstdlib>

namespace wire {

void Fields(auto& io, Record<VEV_SVR_OS_STATS> auto& os)
{
    io(Unused{4}, os.opaque, os.cpuLoad1, os.cpuLoad5, os.cpuLoad15, os.messageLoad1, os.opaque2, os.swapLoad15,
       os.cacheHitPercent, os.bufferUse, os.messagesIn, os.messagesOut, os.messagesDropped, os.cpuUser, os.cpuSystem,
       os.cpuWaiting, os.cpuIdle, os.runQueueLength, os.runQueueOccupied, os.swapQueueLength, os.swapQueueOccupied,
       os.pagesSwappedIn, os.pagesSwappedOut, os.processSwitches, os.systemCalls, os.readCacheHits, os.writeCacheHits,
       os.reads, os.writes, os.pageFaults, os.freeMemoryKb, os.opaque3, os.freeSwapBlocks, os.processes, os.inodesInUse,
       os.filesInUse);
}

void Fields(auto& io, Record<VEV_SVR_FS_STATS> auto& files)
{
    io(Unused{4}, files.openFiles, files.opens, files.recordLocks, files.cacheHitPercent, files.cacheMisses,
       files.maxOpenFiles, files.maxOpens, files.maxRecordLocks);
}

void Fields(auto& io, Record<VEV_SVR_RESOURCE_STATS> auto& resources)
{
    io(Unused{4}, resources.opaque, Unused{6}, resources.opaque2);
}

void Fields(auto& io, Record<VEV_SVR_DISK_STATS_1> auto& disk)
{
    io(disk.opaque, disk.counters[0], disk.counters[1], As<uint16_t>(disk.counters[2]), As<uint16_t>(disk.counters[3]),
       Unused{4});
}

void Fields(auto& io, Record<VEV_SVR_COUNTER_ROW> auto& row)
{
    io(row.counters);
}

} // namespace wire

namespace nsm {
namespace {

constexpr rpc::Procedure kGetCounters{kCurrentAgent, 26, 75_ticks};
constexpr rpc::Procedure kGetOlderLoad{kOlderAgent, 0, 75_ticks};
constexpr rpc::Procedure kTakeSample{kOlderAgent, 1, 75_ticks};
constexpr rpc::Procedure kGetOlderDisks{kOlderAgent, 13, 75_ticks};

/// What the older agent answers about disks until it has taken a sample.
constexpr Status kNoSampleYet = 0xFFFF;
constexpr uint16_t kUsualBlockSize = 1024;

template <typename Record>
Status GiveClass(Query& query, const StatisticsClass& wanted)
{
    Record record{};
    if (const Status status = AskClass(query, wanted, record))
        return status;
    return query.answer.GiveRecord(record);
}

Status ReadOperatingSystem(Query& query)
{
    return GiveClass<VEV_SVR_OS_STATS>(query, kOperatingSystemClass);
}

/// A load figure, which the older agent sends as a text such as "1.25".
struct LoadText {
    char text[30];

    void ReadFrom(wire::Reader& reader) { reader(wire::Raw(static_cast<void*>(text), sizeof text)); }
    bool IsZero() const { return base::TextIn(text) == "0.00"; }
    uint32_t Hundredths() const
    {
        const std::string figure(base::TextIn(text));
        char* end = nullptr;
        const uint32_t whole = std::strtoul(figure.c_str(), &end, 10);
        return whole * 100 + (*end == '.' ? std::strtoul(end + 1, nullptr, 10) : 0);
    }
};

Status TakeSample(const VEV_PORT& server)
{
    return CallAgent(server, kTakeSample, rpc::In(), rpc::Out(wire::Unused{2}));
}

Status ReadOlderOperatingSystem(Query& query)
{
    if (const Status status = TakeSample(query.server))
        return status;
    VEV_SVR_OS_STATS_1 os{};
    LoadText loads[4]{};
    LoadText swapping[2]{};
    if (const Status status =
            CallAgent(query.server, kGetOlderLoad, rpc::In(),
                      rpc::Out(loads, os.messagesIn, os.messagesOut, os.messagesDropped, swapping, wire::Unused{2})))
        return status;
    if (std::ranges::all_of(loads, &LoadText::IsZero))
        return VEV_NSM_NO_FIGURES_YET;
    os.cpuLoad1 = loads[0].Hundredths();
    os.cpuLoad5 = loads[1].Hundredths();
    os.cpuLoad15 = loads[2].Hundredths();
    os.messageLoad1 = loads[3].Hundredths();
    os.swapLoad15 = swapping[0].Hundredths();

    if (OlderFileSystem fileSystem{}; ReadOlderFileSystem(query.server, fileSystem) == VEV_OK)
        os.cacheHitPercent = fileSystem.statistics.cacheHitPercent;
    OlderResources resources{};
    if (const Status status = ReadOlderResources(query.server, resources))
        return status;
    os.bufferUse = resources.bufferUse;
    return query.answer.GiveRecord(os);
}

Status ReadFileSystem(Query& query)
{
    return GiveClass<VEV_SVR_FS_STATS>(query, kFileSystemClass);
}

Status ReadOlderFileSystemStatistics(Query& query)
{
    OlderFileSystem fileSystem{};
    if (const Status status = ReadOlderFileSystem(query.server, fileSystem))
        return status;
    return query.answer.GiveRecord(fileSystem.statistics);
}

uint32_t PercentUsed(uint32_t used, uint32_t capacity)
{
    constexpr uint32_t kLargestSmallDisk = 9999;
    if (capacity == 0)
        return 0;
    return capacity > kLargestSmallDisk ? used / (capacity / 100) : used * 100 / capacity;
}

/// Lays the server service's description of the disks over entries that are in the same order.
template <typename Disk>
Status DescribeDisks(const VEV_PORT& server, std::vector<Disk>& disks)
{
    ConfigurationItems items;
    if (const Status status = ReadConfigurationItems(server, items))
        return status;
    for (size_t i = 0; i < std::min(disks.size(), items.sized.size()); ++i) {
        const auto& [name, capacity, used] = items.sized[i];
        base::CopyText(disks[i].name, name);
        disks[i].capacityKb = capacity;
        disks[i].blockSize = kUsualBlockSize;
        disks[i].percentUsed = PercentUsed(used, capacity);
        if constexpr (requires { disks[i].status; })
            disks[i].status = VEV_DISK_UP;
    }
    return VEV_OK;
}

struct DiskRecord {
    VEV_SVR_DISK_STATS disk;
    /// Only the second protocol fills these three.
    base::FixedString<14> name;
    uint32_t capacity;
    uint32_t used;

    void ReadFrom(wire::Reader& reader)
    {
        reader(wire::Unused{4}, disk.opaque, name, capacity, wire::Unused{2}, used, wire::Unused{2},
               disk.readsAndWrites, disk.otherOperations, disk.unloggedErrors, disk.blocksTransferred,
               disk.responseTime, disk.activeTime, disk.busy, disk.queueLength, disk.requests, disk.blocks,
               disk.waitMilliseconds, disk.serviceMilliseconds);
    }

    VEV_SVR_DISK_STATS Described() const
    {
        VEV_SVR_DISK_STATS described = disk;
        base::CopyText(described.name, name);
        described.capacityKb = capacity;
        described.percentUsed = PercentUsed(used, capacity);
        return described;
    }
};

Status ReadDisks(Query& query)
{
    std::vector<DiskRecord> records;
    if (const Status status = AskClass(query, kDiskClass, wire::List(records)))
        return status;
    query.AdoptSpokenLevel();

    const bool described = query.spokenProtocol != kFirstProtocol;
    std::vector<VEV_SVR_DISK_STATS> disks;
    for (const DiskRecord& record : records)
        disks.push_back(described ? record.Described() : record.disk);
    if (const Status status = described ? VEV_OK : DescribeDisks(query.server, disks))
        return status;
    return query.answer.GiveList(disks);
}

Status ReadOlderDisks(Query& query)
{
    std::vector<VEV_SVR_DISK_STATS_1> disks;
    const auto ask = [&] { return CallAgent(query.server, kGetOlderDisks, rpc::In(), rpc::Out(wire::List(disks))); };
    Status status = ask();
    if (status == kNoSampleYet) {
        TakeSample(query.server);
        status = ask();
    }
    if (status == VEV_OK)
        status = DescribeDisks(query.server, disks);
    return status ? status : query.answer.GiveList(disks);
}

Status ReadResources(Query& query)
{
    return GiveClass<VEV_SVR_RESOURCE_STATS>(query, kResourceClass);
}

Status ReadOlderResourceStatistics(Query& query)
{
    OlderResources resources{};
    if (const Status status = ReadOlderResources(query.server, resources))
        return status;
    return query.answer.GiveRecord(
        VEV_SVR_RESOURCE_STATS{{resources.sixth, resources.seventh, resources.bufferUse}, resources.total});
}

Status ReadCounters(Query& query)
{
    constexpr uint16_t kTag = 1;
    constexpr uint16_t kAllCounters = 1;
    constexpr size_t kUnusedBlocks = 22 * sizeof(uint32_t) + 96;

    VEV_SVR_OS_COUNTERS head{};
    std::vector<VEV_SVR_COUNTER_ROW> rows;
    if (const Status status = query.Ask(kGetCounters, rpc::In(kTag, kAllCounters, query.cursor),
                                        rpc::Out(query.nextCursor, wire::Unused{2}, Tag(kTag), wire::List(rows),
                                                 head.counters, wire::Unused{kUnusedBlocks})))
        return status;
    head.rows = query.answer.ListHead(rows.size(), offsetof(VEV_SVR_OS_COUNTERS, rows));
    return query.answer.Give(head, rows);
}

Status ReadStatistics(Query& query, uint16_t statsClass)
{
    switch (statsClass) {
    case VEV_SVR_STATS_OS:
        return ReadAtEitherLevel(query, ReadOperatingSystem, ReadOlderOperatingSystem);
    case VEV_SVR_STATS_FILE_SYSTEM:
        if (const Status status = query.answer.Need(sizeof(VEV_SVR_FS_STATS)))
            return status;
        return ReadAtEitherLevel(query, ReadFileSystem, ReadOlderFileSystemStatistics);
    case VEV_SVR_STATS_DISKS:
        return ReadAtEitherLevel(query, ReadDisks, ReadOlderDisks);
    case VEV_SVR_STATS_RESOURCES:
        return ReadAtEitherLevel(query, ReadResources, ReadOlderResourceStatistics);
    case VEV_SVR_STATS_COUNTERS:
        return ReadAtEitherLevel(query, ReadCounters, NoOlderForm);
    default:
        return VEV_NSM_UNKNOWN_CLASS;
    }
}

} // namespace
} // namespace nsm

VEV_STATUS WINAPI VevGetSvrStats(uint32_t* level, const VEV_NSM_SERVER* server, const uint16_t* statsClass,
                                 void* buffer, uint16_t size, uint16_t* needed, uint32_t* cursor)
{
    return nsm::RunServerQuery({level, server, statsClass, buffer, size, needed, cursor}, VEV_NSM_LEVEL_EXTENDED,
                               [&](nsm::Query& query) { return nsm::ReadStatistics(query, *statsClass); });
}
