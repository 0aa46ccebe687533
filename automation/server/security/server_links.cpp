#include "automation/server/security/server_links.h"

#include "automation/server/directory/names.h"
#include "orvex/management_interfaces.h"

namespace ole {
namespace {

constexpr uint16_t kFirstBufferSize = 1024;

const char* LineKind(uint16_t assignment)
{
    switch (assignment) {
    case VEV_LINE_ATE:
        return "ATE";
    case VEV_LINE_ASYNCH:
        return "PC Dial-in";
    case VEV_LINE_HDLC:
        return "HDLC";
    case VEV_LINE_X25:
        return "X.25";
    case VEV_LINE_SDLC:
        return "3270/SNA";
    case VEV_LINE_BSC:
        return "3270/BSC";
    default:
        return "";
    }
}

/// Hands each page of a management call's list to `take`, with the level at which it came.
template <typename Call, typename Selector, typename Take>
Status ReadPages(Call* call, const VEV_NSM_SERVER& server, const Selector& selector, const Take& take)
{
    std::vector<uint8_t> buffer(kFirstBufferSize);
    for (uint32_t cursor = 0;;) {
        uint32_t level = VEV_NSM_LEVEL_CURRENT, next = cursor;
        uint16_t needed = 0;
        const Status status = call(&level, &server, &selector, buffer.data(), buffer.size(), &needed, &next);
        if (status == VEV_NSM_BUFFER_TOO_SMALL && needed > buffer.size()) {
            buffer.resize(needed);
            continue;
        }
        if (status)
            return status;
        take(*reinterpret_cast<const VEV_NSM_LIST*>(buffer.data()), level);
        if ((cursor = next) == 0)
            return VEV_OK;
    }
}

template <typename Entry>
std::span<const Entry> EntriesOf(const VEV_NSM_LIST& list)
{
    return {static_cast<const Entry*>(list.entries), list.count};
}

Status ReadCards(const VEV_NSM_SERVER& server, std::deque<Link>& links)
{
    const auto add = [&](const auto& cards) {
        for (const auto& card : cards)
            links.push_back({card.slot, 0, std::string(base::TextIn(card.name))});
    };
    const uint16_t infoClass = VEV_LAN_INFO_INTERFACES;
    return ReadPages(VevGetLanIfInfo, server, infoClass, [&](const VEV_NSM_LIST& list, uint32_t level) {
        level == VEV_NSM_LEVEL_OLDER ? add(EntriesOf<VEV_LAN_IF_INFO_1>(list)) : add(EntriesOf<VEV_LAN_IF_INFO>(list));
    });
}

Status ReadLines(const VEV_NSM_SERVER& server, std::deque<Link>& links)
{
    const VEV_SERIAL_SELECTOR allLines{VEV_SERIAL_STATS_LINES};
    const Status status = ReadPages(VevGetSerialIfStats, server, allLines, [&](const VEV_NSM_LIST& list, uint32_t) {
        for (const VEV_SERIAL_LINE_STATS& line : EntriesOf<VEV_SERIAL_LINE_STATS>(list))
            links.push_back({line.slot, line.line, LineKind(line.assignment)});
    });
    const bool hasNoLines = status == VEV_NSM_NO_SUCH_SLOT || status == VEV_NSM_NO_SUCH_LINE ||
                            status == VEV_NSM_NOT_SUPPORTED || status == VEV_NSM_NO_FIGURES_YET;
    return hasNoLines ? VEV_OK : status;
}

Status ReadLinks(const std::string& name, std::deque<Link>& links)
{
    VEV_NSM_SERVER server{};
    if (!base::CopyText(server.name, FirstPart(name)))
        return VEV_NSM_BAD_SERVER;
    const Status status = ReadCards(server, links);
    return status ? status : ReadLines(server, links);
}

} // namespace

Status CServerLinks::TakeNext(const std::string& server, Link& link)
{
    link = {};
    if (!HasMore() || server != m_server) {
        m_server = server;
        m_links.clear();
        if (const Status status = ReadLinks(server, m_links)) {
            m_links.clear();
            return status;
        }
    }
    if (HasMore()) {
        link = m_links.front();
        m_links.pop_front();
    }
    return VEV_OK;
}

} // namespace ole
