// The document of a virtual-terminal service.
#pragma once

#include "modules/framework/service/service_doc.h"
#include "modules/vt/connections/connection_list.h"

namespace vt {

class CZelVTDoc : public modules::CZelServiceDoc {
public:
    Status LoadConnections() { return m_connections.Load(GetServiceName(), GetDvSession()); }
    CVTConnList& Connections() { return m_connections; }

    /// Asks the server which kinds of connection it has the software for.
    void ReadServiceOptions();
    bool IsAvailable(Kind kind) const { return std::ranges::count(m_availableKinds, kind); }

    static std::vector<std::string> Speeds() { return {"110", "300", "600", "1200", "2400", "4800", "9600", "19200"}; }

private:
    bool HasOption(const char* name) const;
    bool HasSerialLines();

    CVTConnList m_connections;
    std::vector<Kind> m_availableKinds;
};

} // namespace vt
