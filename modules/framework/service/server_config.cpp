#include "modules/framework/service/server_config.h"

#include "orvex/rpc.h"
#include "orvex/servers.h"

namespace modules {
namespace {

Status FindAgent(const std::string& server, VEV_PORT& port)
{
    VEV_DV_SESS session{};
    if (const Status status = VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &session))
        return status;
    const Status status = VevCreateSSvrWkp(&session, server.c_str(), VEV_SERVICE_SERVER, &port);
    VevEndDvSession(&session);
    return status;
}

Status ReadItems(const VEV_PORT& port, std::vector<CServerDrive>& drives, std::vector<CServerPrinter>& printers)
{
    VEV_SVR_CONFIG_ENUM state{};
    uint16_t index = 0;
    do {
        VEV_SVR_CONFIG_ITEM item{};
        if (const Status status = VevGetSvrConfig(&port, &index, &state, &item))
            return status;
        const std::string name(base::TextIn(item.name));
        if (item.kind == VEV_CONFIG_DISK)
            drives.push_back({name, item.values.disk[0], item.values.disk[1]});
        else if (item.kind == VEV_CONFIG_PRINTER)
            printers.push_back({name, item.values.printer[0], item.values.printer[1]});
    } while (index != 0);
    return VEV_OK;
}

} // namespace

Status CServerConfig::ReadServerConfig(const std::string& server)
{
    std::vector<CServerDrive> drives;
    std::vector<CServerPrinter> printers;
    VEV_PORT port = wire::kNullPort;
    Status status = FindAgent(server, port);
    if (status == VEV_OK)
        status = ReadItems(port, drives, printers);
    if (status == kNotOnThisServer)
        status = CServerService().ListDrives(port, drives);
    m_drives.Assign(std::move(drives));
    m_printers.Assign(std::move(printers));
    return status;
}

} // namespace modules
