// Fields that only the agents' replies have.
#pragma once

#include "lib/wire/fields.h"
#include "orvex/management.h"

namespace nsm {

/// The discriminant of a union, of which only one arm answers the request.
inline auto Tag(uint16_t expected)
{
    return [expected](wire::Reader& reader) {
        if (reader.Read<uint16_t>() != expected)
            reader.Fail();
    };
}

/// Four counters, each followed by a word that is not 0 when the counter is kept.
inline auto FlaggedCounters(VEV_NSM_TRAFFIC& traffic)
{
    return [&traffic](wire::Reader& reader) {
        const auto read = [&](uint32_t& counter, uint16_t flag) {
            reader(counter);
            if (reader.Read<uint16_t>() != 0)
                traffic.valid |= flag;
        };
        read(traffic.received, VEV_NSM_RECEIVED_VALID);
        read(traffic.sent, VEV_NSM_SENT_VALID);
        read(traffic.receiveErrors, VEV_NSM_RECEIVE_ERRORS_VALID);
        read(traffic.sendErrors, VEV_NSM_SEND_ERRORS_VALID);
    };
}

} // namespace nsm
