// The servers that hold a group: its own at position 0, and those with a shadow at 1 and 2.
#pragma once

#include "automation/server/directory/lookup.h"

#include <array>
#include <optional>

namespace ole {

struct ShadowState {
    std::string server;
    uint32_t updatesPending = 0;
    std::string lastUpdate;
};

class CShadows {
public:
    /// Nothing for a free position and after the last one; also when the directory does not tell, for which `status`
    /// has the reason.
    std::optional<ShadowState> ReadNext(const ObjectAddress& group, Status& status);

    // False when the position is not a shadow's, or is not free or not taken respectively.
    bool Add(const std::string& server, int32_t position);
    bool Delete(int32_t position);

    /// Carries out the additions and deletions. May be repeated after a failure.
    Status Write(const ObjectAddress& group);

private:
    struct Position {
        std::string stored;
        std::string wanted;
    };

    Position* ShadowAt(int32_t position);
    Status ReadAgain(const ObjectAddress& group);

    std::array<Position, VEV_MAX_GROUP_SERVERS> m_positions;
    std::array<uint32_t, VEV_MAX_GROUP_SERVERS> m_networks{};
    size_t m_next = 0;
    /// The position whose change went unanswered, so that the directory has to be asked about it; 0 for none. The
    /// others may hold shadows of which the client knows nothing.
    size_t m_unanswered = 0;
};

} // namespace ole
