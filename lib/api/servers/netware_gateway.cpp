#include "lib/api/servers/netware_gateway.h"

#include "orvex/servers.h"

namespace api {
namespace {

constexpr rpc::Procedure kVolumeUsage{kNetWareGateway, 5, 75_ticks};
constexpr rpc::Procedure kVolumes{kNetWareGateway, 7, 75_ticks};
constexpr rpc::Procedure kOtherVolumes{kNetWareGateway, 13, 75_ticks};

constexpr uint32_t kKilobytesPerBlock = 4;
constexpr uint32_t kNoLimit = 0xFFFFFFFF;

enum class UsageOperation : uint32_t {
    Read = 768,
    Set = 1024,
};

struct VolumeUsage {
    uint32_t leading[3] = {};
    base::FixedString<128> text;
    base::FixedString<VEV_NW_VOLUME_NAME_SIZE> volume;
    uint32_t trailing[3] = {};
    uint32_t usedBlocks = 0;
    uint32_t limitBlocks = 0;
};

void Fields(auto& io, wire::Record<VolumeUsage> auto& usage)
{
    io(usage.leading, usage.text, usage.volume, usage.trailing, usage.usedBlocks, usage.limitBlocks);
}

Status ChooseGateway(VEV_DV_SESS* session, VEV_PORT* given, const char* server, VEV_PORT& port)
{
    return GivenOrFound(given, port, [&](VEV_PORT& found) { return FindGateway(session, server, found); });
}

Status ExchangeUsage(const VEV_PORT& gateway, const Name& user, UsageOperation operation, VolumeUsage& usage)
{
    return rpc::Call(gateway, kVolumeUsage, rpc::In(kGatewayPrefix, user, usage, operation), rpc::Out(usage));
}

} // namespace

Status FindGateway(VEV_DV_SESS* session, const char* server, VEV_PORT& port)
{
    return Guarded([&] {
        return VevGetSRpcPort(session, base::Format("BT@%.15s@NetWare Servers", server).c_str(), &port, nullptr,
                              nullptr);
    });
}

} // namespace api

using namespace api;

VEV_STATUS WINAPI VevGetNwSvrVols(VEV_DV_SESS* session, VEV_PORT* gateway, uint16_t kind, const char* server,
                                  uint32_t* cursor, char (*volumes)[VEV_NW_VOLUME_NAME_SIZE])
{
    if (!session || !server || !cursor || !volumes)
        return VEV_NO_DESTINATION;
    VEV_PORT port;
    if (const Status status = ChooseGateway(session, gateway, server, port))
        return status;
    return rpc::Call(port, kind == 0 ? kVolumes : kOtherVolumes, rpc::In(kGatewayPrefix, *cursor),
                     rpc::Out(*cursor, wire::Raw(volumes, VEV_NW_VOLUMES_PER_CALL * sizeof *volumes)));
}

VEV_STATUS WINAPI VevGetNwUserVolUsage(VEV_DV_SESS* session, VEV_PORT* gateway, const char* server, const char* user,
                                       const char* volume, uint32_t* restricted, uint32_t* limit, uint32_t* used)
{
    if (!session || !server || !user || !volume)
        return VEV_NO_DESTINATION;
    VEV_PORT port;
    if (const Status status = ChooseGateway(session, gateway, server, port))
        return status;
    VolumeUsage usage{.volume = volume};
    if (const Status status = ExchangeUsage(port, user, UsageOperation::Read, usage))
        return status;

    const uint32_t limitKilobytes = usage.limitBlocks * kKilobytesPerBlock;
    GiveValue(limitKilobytes != 0 && usage.limitBlocks != kNoLimit, restricted);
    GiveValue(limitKilobytes, limit);
    GiveValue(usage.usedBlocks * kKilobytesPerBlock, used);
    return VEV_OK;
}

VEV_STATUS WINAPI VevSetNwUserVolUsage(VEV_DV_SESS* session, VEV_PORT* gateway, const char* server, const char* user,
                                       const char* volume, uint16_t restricted, uint32_t limit)
{
    if (!session || !server || !user || !volume)
        return VEV_NO_DESTINATION;
    return Guarded([&] {
        VEV_PORT port;
        if (const Status status = ChooseGateway(session, gateway, server, port))
            return status;
        const std::string administrators = base::Format("AdminList@%.15s@NetWare Servers", server);
        if (const Status status = RequireMembership(session, administrators, VEV_DV_ACCESS_DENIED))
            return status;

        const uint32_t blocks = limit / kKilobytesPerBlock + (limit % kKilobytesPerBlock != 0);
        VolumeUsage usage{.volume = volume, .limitBlocks = restricted ? blocks : kNoLimit};
        return ExchangeUsage(port, user, UsageOperation::Set, usage);
    });
}
