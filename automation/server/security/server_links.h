// The LAN cards and serial lines of a server, from which login locations are chosen.
#pragma once

#include "lib/wire/status.h"

#include <deque>
#include <string>

namespace ole {

struct Link {
    uint16_t slot = 0;
    uint16_t line = 0;
    std::string kind;
};

class CServerLinks {
public:
    /// Asks the server again once its last link was taken. A server without links yields an empty one.
    Status TakeNext(const std::string& server, Link& link);
    bool HasMore() const { return !m_links.empty(); }

private:
    std::string m_server;
    std::deque<Link> m_links;
};

} // namespace ole
