#include "lib/api/servers/server_service.h"

#include "lib/api/rpc/location.h"
#include "orvex/workstation.h"

namespace api {

Status GivenOrAnyService(uint16_t type, VEV_PORT* given, VEV_PORT& port)
{
    return GivenOrFound(given, port, [&](VEV_PORT& found) { return VevEasyFindSvc(type, &found); });
}

Status FindNearbyService(uint16_t type, uint32_t lowest, VEV_PORT& port)
{
    constexpr uint8_t kFirstScope = 1;
    constexpr uint8_t kSecondScope = 4;
    return FindService(type, port, kFirstScope, kSecondScope, lowest);
}

std::string ServerEntryName(std::string_view server)
{
    return "SS@" + std::string(server) + "@Servers";
}

Status RequireMembership(VEV_DV_SESS* session, const std::string& list, Status notMember)
{
    Name user;
    if (const Status status = VevGetUserName(user.data()))
        return status;
    uint16_t isMember = 0;
    if (const Status status = VevTestSDvMembership(session, user.c_str(), list.c_str(), VEV_MEMBER_INDIRECT, &isMember))
        return status;
    return isMember ? VEV_OK : notMember;
}

} // namespace api
