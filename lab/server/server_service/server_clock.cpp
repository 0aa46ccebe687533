/*
 * Answers the time procedures and keeps, for each server that was set, its distance from the
 * host's clock. Times are raw seconds throughout; the zone is applied only when one is split into
 * fields or spelled out. Since a distance is stored and not a time, a clock that was set keeps
 * running.
 */
#include "lab/server/server_service/server_clock.h"

#include "orvex/rpc.h"

namespace lab {
namespace {

const ServiceRegistration<ServerClock> kRegistration;

constexpr uint16_t kLocalTime = 12;
constexpr uint16_t kFormatTime = 13;
constexpr uint16_t kSetTime = 14;
constexpr uint16_t kConvertTime = 51;

uint32_t HostTime()
{
    return static_cast<uint32_t>(_time64(nullptr));
}

} // namespace

ServerClock::ServerClock(Network& network)
    : m_zoneName(network.Section("serverService")["zone"]["name"].Text("GMT")),
      m_minutesWest(network.Section("serverService")["zone"]["minutesWest"].Number())
{
    const auto serve = [&](uint16_t procedure, Network::CallHandler handler) {
        network.Serve(VEV_SERVICE_SERVER, VEV_SERVICE_SERVER, procedure, std::move(handler));
    };
    serve(kLocalTime, [this](Call& call) { SendTime(call, Now(call.server)); });
    serve(kConvertTime, [this](Call& call) { SendTime(call, call.in.U32()); });
    // The difference may wrap, and the sum in Now wraps back: with the host at 1000 and a new time
    // of 400, adding the offset gives 400 again.
    serve(kSetTime, [this](Call& call) { m_offsets[&call.server] = call.in.U32() - HostTime(); });
    serve(kFormatTime, [this](Call& call) {
        // Read in a statement of its own, because the order in which arguments are evaluated is
        // not fixed and the time precedes the text.
        const uint32_t raw = call.in.U32();
        call.out.Text(Expand(call.in.Text(), raw));
    });
}

uint32_t ServerClock::Now(const Server& server) const
{
    const auto offset = m_offsets.find(&server);
    return HostTime() + (offset == m_offsets.end() ? 0 : offset->second);
}

std::tm ServerClock::Local(uint32_t raw) const
{
    // A zone 300 minutes west takes 18000 seconds off, after which the UTC conversion yields local
    // fields.
    const __time64_t shifted = __time64_t{raw} - m_minutesWest * 60;
    std::tm local{};
    _gmtime64_s(&local, &shifted);
    return local;
}

std::string ServerClock::Spell(uint32_t raw, const char* format) const
{
    const std::tm local = Local(raw);
    char text[64];
    // A result that does not fit in 64 bytes with its terminator comes back as an empty string.
    return {text, std::strftime(text, sizeof text, format, &local)};
}

void ServerClock::SendTime(Call& call, uint32_t raw) const
{
    const std::tm local = Local(raw);
    // The month counts from 0 and the year from 1900 in std::tm, so 0 and 95 are sent as 1 and
    // 1995.
    call.out.U16(local.tm_sec).U16(local.tm_min).U16(local.tm_hour).U16(local.tm_mday).U16(local.tm_mon + 1);
    call.out.U16(local.tm_year + 1900).U16(local.tm_wday).U16(local.tm_yday).U16(0).U16(m_minutesWest).U32(raw);
}

std::string ServerClock::Expand(std::string text, uint32_t raw) const
{
    const std::pair<std::string_view, std::string> fields[] = {
        {"%w1", Spell(raw, "%A")},
        {"%d1", Spell(raw, "%B %d, %Y")},
        {"%t1", Spell(raw, "%H:%M:%S")},
        {"%z1", m_zoneName},
    };
    for (const auto& [mark, value] : fields) {
        // The search begins anew after each replacement, so a value must not contain its own mark.
        for (size_t place; (place = text.find(mark)) != std::string::npos;)
            text.replace(place, mark.size(), value);
    }
    return text;
}

} // namespace lab
