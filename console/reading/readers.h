// The three ways in which a worker reads the children of a container.
#pragma once

#include "console/reading/enumerations.h"

namespace console {

/// A copy of what a worker needs to know of its container.
struct ContainerQuery {
    int32_t type;
    std::string name;
    /// The search pattern under which the container stands.
    std::string pattern;
    int32_t childTypes;
};

/// Patterns, organizations and groups, from the directory.
UINT ContainerEnumThread(const ContainerQuery& query, Reading& reading);

/// A group, from directory assistance. A first failure leads to a new connection. After a second the client is
/// disconnected, and the read fails with IDS_DVDA_FAILED.
UINT PatternEnumThread(const ContainerQuery& query, CDvdaClient& client, Reading& reading);

/// The services that a server says it runs.
UINT ServiceEnumThread(const std::string& server, Reading& reading);

} // namespace console
