#include "automation/server/directory/server_info.h"

#include "orvex/servers.h"

namespace ole {

Status ReadServerInfo(VEV_DV_SESS* session, const NameParts& name, ServerInfo& server)
{
    server = {};
    if (!IsDefinite(name.group) || !IsDefinite(name.organization))
        return VEV_NO_SUCH_PROCEDURE;

    NameBuffer holder;
    uint16_t size = holder.kSize;
    const Status status = VevGetSDvGroup(session, name.GroupName().c_str(), holder.data(), &size);
    if (status)
        return status == VEV_DV_NO_SUCH_GROUP || status == VEV_DV_NO_SUCH_ORG ? VEV_OK : status;
    server.name = holder.View();
    return ReadServerRevision(session, GroupOfServer(server.name), server);
}

Status ReadServerRevision(VEV_DV_SESS* session, const std::string& serverGroup, ServerInfo& server)
{
    VEV_PORT port;
    if (const Status status = VevGetSRpcPort(session, ("DV@" + serverGroup).c_str(), &port, nullptr, nullptr))
        return status;
    return VevGetSvrLRev(&port, nullptr, nullptr, &server.revision, nullptr, nullptr, &server.serialNumber);
}

std::string GroupOfServer(const std::string& server)
{
    return server + "@Servers";
}

std::string RevisionText(uint32_t revision)
{
    constexpr unsigned kFirstRelease = 50;
    const unsigned major = revision / 10000, minor = revision % 10000 / 100, last = revision % 100;
    return last >= kFirstRelease ? base::Format("%u.%02u (%u)", major, minor, last - kFirstRelease)
                                 : base::Format("%u.%02u (Beta-%02u)", major, minor, last);
}

} // namespace ole
