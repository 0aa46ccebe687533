#include "lib/mail/envelope/server_time.h"

#include "lib/mail/caller.h"
#include "lib/wire/port.h"
#include "lib/wire/status.h"
#include "orvex/rpc.h"
#include "orvex/servers.h"
#include "platform/base/fixed_string.h"
#include "platform/base/immortal.h"
#include "platform/base/sync.h"

#include <ctime>
#include <utility>

namespace mail {
namespace {

using FormattedTime = base::FixedString<100>;

base::Immortal<base::CriticalSection> timeServerLock;
VEV_PORT timeServer = wire::kNullPort;

/// Runs `ask(port)` at the server that answered last time; when that fails, once more at any that can be found.
template <typename Ask>
Status AtTimeServer(const Ask& ask)
{
    const std::scoped_lock lock(*timeServerLock);
    Status status = VEV_OK;
    for (int tries = 0; tries < 2; ++tries) {
        VEV_PORT port = std::exchange(timeServer, wire::kNullPort);
        if (port == wire::kNullPort) {
            if (const Status notFound = VevEasyFindSvc(VEV_SERVICE_SERVER, &port))
                return notFound;
        }
        status = ask(port);
        if (status == VEV_OK) {
            timeServer = port;
            break;
        }
    }
    return status;
}

Status Format(const VEV_PORT& port, const char* format, uint32_t time, FormattedTime& text)
{
    uint16_t size = FormattedTime::kSize;
    return VevFormatTime(nullptr, &port, format, time, text.data(), &size);
}

} // namespace

VEV_MAIL_TIME_STAMP CurrentTime()
{
    VEV_MAIL_TIME_STAMP now{};
    if (VevGetTime(&now.time, &now.zoneOffset, now.zoneName) != VEV_OK)
        return {static_cast<uint32_t>(std::time(nullptr)), VEV_MAIL_UNKNOWN_ZONE};
    return now;
}

std::string DateText(uint32_t time)
{
    FormattedTime text;
    const auto word = [&](const VEV_PORT& port) { return Format(port, "%w1, %d1 at %t1 %z1", time, text); };
    return AtTimeServer(word) == VEV_OK ? text.c_str() : "";
}

} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevGetTime(uint32_t* time, int16_t* zoneOffset, char* zoneName)
{
    return AtTimeServer([&](const VEV_PORT& port) {
        VEV_TIME now{};
        FormattedTime zone;
        if (const Status status = VevGetLocalTime(nullptr, &port, &now))
            return status;
        if (const Status status = Format(port, "%z1", now.raw, zone))
            return status;
        Give(time, now.raw);
        Give(zoneOffset, now.zoneMinutes);
        GiveText(zoneName, VEV_MAIL_ZONE_NAME_SIZE, zone);
        return VEV_OK;
    });
}
