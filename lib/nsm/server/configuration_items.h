// The server service's list of configuration items, from which disks and other hardware are read.
#pragma once

#include "lib/nsm/agents.h"

namespace nsm {

template <typename Number>
struct ConfigurationItem {
    base::FixedString<14> name;
    Number first;
    Number second;

    void ReadFrom(wire::Reader& reader) { reader(name, first, second); }
};

struct ConfigurationItems {
    /// The disks, with their capacity and the space in use.
    std::vector<ConfigurationItem<uint32_t>> sized;
    std::vector<ConfigurationItem<uint16_t>> counted;
};

inline Status ReadConfigurationItems(const VEV_PORT& server, ConfigurationItems& items)
{
    constexpr rpc::Procedure kGetConfiguration{kServerService, 9, 900_ticks};
    constexpr size_t kMostSized = 12;
    constexpr size_t kMostCounted = 20;
    return CallAgent(server, kGetConfiguration, rpc::In(),
                     rpc::Out(wire::List(items.sized, kMostSized), wire::List(items.counted, kMostCounted)));
}

} // namespace nsm
