// Dirvale.Server: one server, with its disks and printers. It changes nothing on the server.
#pragma once

#include "automation/server/objects/dirvale_class.h"
#include "orvex/servers.h"

namespace ole {

class CDirvaleServer final : public CDirvaleClass {
private:
    using Resources = std::vector<VEV_SVR_CONFIG_ITEM>;

    const DispatchTable& Members() const override;

    Status Bind(const std::string& name);
    Status PositionResourcesAtStart();
    Status ReadResource(uint16_t kind, int32_t& index, TextBuffer name, VEV_SVR_CONFIG_ITEM& item);
    Status ReadNextDiskResource(int32_t& index, TextBuffer name, int32_t& first, int32_t& second);
    Status ReadNextPrinterResource(int32_t& index, TextBuffer name, bool& first, bool& second);

    int16_t m_serverType = 0;
    std::optional<Resources> m_resources;
};

} // namespace ole
