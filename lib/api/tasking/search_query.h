// A search for services, as the daemon that may answer it reads it.
#pragma once

#include "lib/api/rpc/location.h"

#include <optional>

namespace api {

struct SearchQuery {
    uint16_t kind = 0;
    uint16_t version = 0;
    uint32_t lowest = 0;
    uint32_t highest = 0;
    /// The older form, with 16-bit revisions and no selectors.
    bool isShort = false;
    /// They point into the datagram.
    std::array<wire::ByteView, kSelectorCount> selectors;

    /// Nothing for a datagram that is no search, or is cut short.
    static std::optional<SearchQuery> Parse(wire::ByteView datagram);

    /// Whether the last three selectors leave room for a service that knows nothing of them.
    bool AdmitsAnyService() const;
};

wire::Bytes EncodeSearchAnswer(const VEV_PORT& ownPort, bool isShort);

} // namespace api
