// The wrapper of Dirvale.Server.
#pragma once

#include "automation/client/object_driver.h"

namespace dirvale {

/// A disk or a printer, with the two values of its configuration item.
template <typename Value>
struct ServerResource {
    std::string name;
    Value first{};
    Value second{};
};

class CDirvaleServerDriver : public CObjectDriver<kServerClass> {
public:
    /// Binds the object to a name such as "S1@Servers".
    void SetServerName(std::string_view name) { Put("ServerName", name); }
    int16_t ServerType() const { return GetShort("ServerType"); }

    /// Asks the server for its disks and printers.
    bool PositionResourcesAtStart() { return Call("PositionResourcesAtStart"); }

    /// `index` starts at 0, and is 0 again after the last one.
    std::optional<ServerResource<int32_t>> ReadNextDiskResource(int32_t& index)
    {
        ServerResource<int32_t> disk;
        const bool read = Call("ReadNextDiskResource", &index, OutName(disk.name), &disk.first, &disk.second);
        return ValueIf(read, disk);
    }

    std::optional<ServerResource<bool>> ReadNextPrinterResource(int32_t& index)
    {
        std::string name;
        VARIANT_BOOL first = VARIANT_FALSE, second = VARIANT_FALSE;
        if (!Call("ReadNextPrinterResource", &index, OutName(name), appfw::BoolReference{&first},
                  appfw::BoolReference{&second}))
            return std::nullopt;
        return ServerResource<bool>{name, first != VARIANT_FALSE, second != VARIANT_FALSE};
    }
};

} // namespace dirvale
