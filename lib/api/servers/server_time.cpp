// The servers' clocks, and the one server that converts times for this process.

#include "lib/api/servers/server_service.h"
#include "orvex/rpc.h"
#include "orvex/servers.h"
#include "platform/base/immortal.h"
#include "platform/base/sync.h"

#include <ctime>

namespace wire {

void Fields(auto& io, Record<VEV_TIME> auto& time)
{
    io(time.second, time.minute, time.hour, time.day, time.month, time.year, time.dayOfWeek, time.dayOfYear,
       time.daylightSaving, time.zoneMinutes, time.raw);
}

} // namespace wire

namespace api {
namespace {

constexpr rpc::Procedure kLocalTime{kServerService, 12, 150_ticks};
constexpr rpc::Procedure kFormatTime{kServerService, 13, 150_ticks};
constexpr rpc::Procedure kSetTime{kServerService, 14, 150_ticks};
constexpr rpc::Procedure kConvertTime{kServerService, 51, 150_ticks};

using TimeText = base::FixedString<100>;

class TimeServer {
public:
    /// A given port replaces the kept one; when that is the null port, a server is sought.
    Status Choose(const VEV_PORT* given, VEV_PORT& port)
    {
        constexpr uint32_t kLowestRevision = 60000;
        port = given ? *given : Kept();
        const Status status = IsUnset(&port) ? FindNearbyService(VEV_SERVICE_SERVER, kLowestRevision, port) : VEV_OK;
        Keep(port);
        return ForgetOnFailure(status);
    }

    Status ForgetOnFailure(Status status)
    {
        if (status)
            Keep(wire::kNullPort);
        return status;
    }

private:
    VEV_PORT Kept()
    {
        const std::scoped_lock lock(m_lock);
        return m_port;
    }

    void Keep(const VEV_PORT& port)
    {
        const std::scoped_lock lock(m_lock);
        m_port = port;
    }

    base::CriticalSection m_lock;
    VEV_PORT m_port = wire::kNullPort;
};

base::Immortal<TimeServer> g_timeServer;

Status ReadLocalTime(const VEV_PORT& port, VEV_TIME& time)
{
    return g_timeServer->ForgetOnFailure(rpc::Call(port, kLocalTime, rpc::In(), rpc::Out(time)));
}

/// Leaves the zone as it is.
void ConvertLocally(uint32_t raw, VEV_TIME& time)
{
    constexpr int kYearBase = 1900;
    const __time64_t seconds = raw;
    std::tm local{};
    _localtime64_s(&local, &seconds);
    time.second = local.tm_sec;
    time.minute = local.tm_min;
    time.hour = local.tm_hour;
    time.day = local.tm_mday;
    time.month = local.tm_mon + 1;
    time.year = local.tm_year + kYearBase;
    time.dayOfWeek = local.tm_wday;
    time.dayOfYear = local.tm_yday;
    time.daylightSaving = local.tm_isdst;
    time.raw = raw;
}

} // namespace
} // namespace api

using namespace api;

VEV_STATUS WINAPI VevGetLocalTime(const VEV_DV_SESS*, const VEV_PORT* port, VEV_TIME* time)
{
    if (!time)
        return VEV_NO_DESTINATION;
    VEV_PORT server;
    if (const Status status = g_timeServer->Choose(port, server))
        return status;
    return ReadLocalTime(server, *time);
}

VEV_STATUS WINAPI VevConvRawToTime(const VEV_DV_SESS*, uint32_t raw, VEV_TIME* time)
{
    if (!time)
        return VEV_NO_DESTINATION;
    *time = {};
    VEV_PORT server;
    Status status = g_timeServer->Choose(nullptr, server);
    if (status == VEV_OK) {
        if (rpc::Call(server, kConvertTime, rpc::In(raw), rpc::Out(*time)) == VEV_OK)
            return VEV_OK;
        // Tells a server that is too old to convert from one that is gone.
        status = ReadLocalTime(server, *time);
    }
    ConvertLocally(raw, *time);
    return status;
}

VEV_STATUS WINAPI VevFormatTime(const VEV_DV_SESS*, const VEV_PORT* port, const char* format, uint32_t raw, char* text,
                                uint16_t* size)
{
    if (!format)
        return VEV_NO_DESTINATION;
    TimeText pattern;
    if (!base::CopyText(pattern.Buffer(), format))
        return VEV_TIME_FORMAT_TOO_LONG;
    VEV_PORT server;
    if (const Status status = g_timeServer->Choose(port, server))
        return status;
    TimeText formatted;
    if (const Status status = rpc::Call(server, kFormatTime, rpc::In(raw, pattern), rpc::Out(formatted)))
        return g_timeServer->ForgetOnFailure(status);
    return GiveText(formatted, text, size, VEV_TIME_TEXT_CUT);
}

VEV_STATUS WINAPI VevSetNetTime(VEV_DV_SESS* session, const char* server, uint32_t raw)
{
    if (!session || !server)
        return VEV_NO_DESTINATION;
    if (std::string_view(server).size() >= VEV_SERVER_NAME_SIZE)
        return VEV_DV_GROUP_TOO_LONG;
    return Guarded([&] {
        const std::string administrators = base::Format("AdminList@%s@Servers", server);
        if (const Status status = RequireMembership(session, administrators, VEV_SVR_NOT_ADMINISTRATOR))
            return status;
        VEV_PORT port;
        if (const Status status = VevCreateSSvrWkp(session, server, VEV_SERVICE_SERVER, &port))
            return status;
        return rpc::Call(port, kSetTime, rpc::In(raw));
    });
}
