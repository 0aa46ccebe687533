// What the objects tell about the server that holds or runs them.
#pragma once

#include "automation/server/directory/names.h"

namespace ole {

struct ServerInfo {
    std::string name;
    uint32_t revision = 0;
    uint32_t serialNumber = 0;
};

/// The server of the name's group. A group that does not exist has none, which is no failure.
Status ReadServerInfo(VEV_DV_SESS* session, const NameParts& name, ServerInfo& server);

/// Fills in the revision and serial number of a server that is named as a group: "S1@Servers".
Status ReadServerRevision(VEV_DV_SESS* session, const std::string& serverGroup, ServerInfo& server);

std::string GroupOfServer(const std::string& server);

/// 70050 is "7.00 (0)", and 70049 is "7.00 (Beta-49)".
std::string RevisionText(uint32_t revision);

} // namespace ole
