// The drives and printers of a server.
#pragma once

#include "modules/framework/service/server_service.h"
#include "modules/framework/service/walked_list.h"

namespace modules {

struct CServerPrinter {
    std::string name;
    uint16_t kind = 0;
    uint16_t inUse = 0;
};

class CServerConfig {
public:
    /// What was read before a failure is kept. A Windows NT server tells of no printers.
    Status ReadServerConfig(const std::string& server);

    /// Null at the end.
    const CServerDrive* GetNextDrive() { return m_drives.Next(); }
    const CServerPrinter* GetNextPrinter() { return m_printers.Next(); }
    void EmptyDriveList() { m_drives.Clear(); }
    void EmptyPrinterList() { m_printers.Clear(); }

private:
    WalkedList<CServerDrive> m_drives;
    WalkedList<CServerPrinter> m_printers;
};

} // namespace modules
