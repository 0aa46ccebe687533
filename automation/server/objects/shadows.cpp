#include "automation/server/objects/shadows.h"

#include "automation/server/directory/dates.h"
#include "lib/wire/outcome.h"
#include "lib/wire/port.h"

namespace ole {
namespace {

/// Without a network there is no server.
Status ReadServer(VEV_DV_SESS* session, uint32_t network, std::string& server)
{
    server.clear();
    if (!network)
        return VEV_OK;
    wire::Address address = wire::AddressOf(session->port);
    address.network = network;
    const VEV_PORT port = wire::PortAt(address);
    base::FixedString<VEV_SERVER_NAME_SIZE> name;
    uint16_t size = name.kSize;
    const Status status = VevGetSSvrName(session, &port, name.data(), &size);
    server = name.View();
    return status;
}

uint32_t ShadowInfo(const ObjectAddress& group, const std::string& server, uint32_t item)
{
    uint32_t value = 0;
    return VevGetSDvShadowInfo(group.session, group.name, server.c_str(), item, &value) ? 0 : value;
}

} // namespace

std::optional<ShadowState> CShadows::ReadNext(const ObjectAddress& group, Status& status)
{
    status = m_next ? VEV_OK
                    : VevGetSDvGroupServers(group.session, group.name, m_networks.size(), m_networks.data(), nullptr);
    if (status || m_next == m_networks.size())
        return std::nullopt;

    const size_t position = m_next++;
    std::string server;
    status = ReadServer(group.session, m_networks[position], server);
    if (status || server.empty())
        return std::nullopt;
    m_positions[position] = {server, server};
    return ShadowState{server, ShadowInfo(group, server, VEV_SHADOW_STATE),
                       FormatTimeText(ShadowInfo(group, server, VEV_SHADOW_UPDATE_TIME))};
}

CShadows::Position* CShadows::ShadowAt(int32_t position)
{
    return position > 0 && position < std::ssize(m_positions) ? &m_positions[position] : nullptr;
}

bool CShadows::Add(const std::string& server, int32_t position)
{
    Position* shadow = ShadowAt(position);
    if (!shadow || !shadow->wanted.empty() || server.size() >= VEV_SERVER_NAME_SIZE)
        return false;
    shadow->wanted = server;
    return true;
}

bool CShadows::Delete(int32_t position)
{
    Position* shadow = ShadowAt(position);
    return shadow && !std::exchange(shadow->wanted, {}).empty();
}

Status CShadows::ReadAgain(const ObjectAddress& group)
{
    Status status = VevGetSDvGroupServers(group.session, group.name, m_networks.size(), m_networks.data(), nullptr);
    std::string holder;
    if (!status)
        status = ReadServer(group.session, m_networks[m_unanswered], holder);
    if (status)
        return status;
    // Any other server's shadow is somebody else's.
    if (std::string& stored = m_positions[m_unanswered].stored; !SameName(holder, stored))
        stored.clear();
    m_unanswered = 0;
    return VEV_OK;
}

Status CShadows::Write(const ObjectAddress& group)
{
    if (const Status status = m_unanswered ? ReadAgain(group) : VEV_OK)
        return status;
    // All removals come first, so that a server can change its position.
    for (const uint32_t operation : {VEV_SHADOW_DELETE, VEV_SHADOW_ADD}) {
        for (size_t position = 1; position < m_positions.size(); ++position) {
            auto& [stored, wanted] = m_positions[position];
            const std::string& server = operation == VEV_SHADOW_ADD ? wanted : stored;
            if (stored == wanted || server.empty())
                continue;
            const Status status = VevAdminSDvGroup(group.session, group.name, server.c_str(), operation, position);
            if (wire::MayBeDone(status)) {
                m_unanswered = position;
                stored = server;
            }
            if (status)
                return status;
            stored = operation == VEV_SHADOW_ADD ? wanted : "";
        }
    }
    return VEV_OK;
}

} // namespace ole
