// A listing that a client reads one name a call, for as long as it likes.
#pragma once

#include "automation/server/directory/session.h"
#include "orvex/directory_listing.h"

#include <optional>
#include <unordered_set>

namespace ole {

/// Hands out each name once. A cursor does not outlive its session, so after a failure the listing starts again and
/// passes over what was handed out before.
class CNameWalk {
public:
    using Start = std::function<orvex::DirectoryListing()>;

    /// Nothing at the end and after a failure; Ending then tells which. A failed call may be repeated.
    std::optional<std::string> Next(CDirectorySession& session, const Start& start);
    /// 0, VEV_DV_NO_MORE or VEV_DV_NO_MATCH at the end.
    Status Ending() const { return m_ending; }
    bool Failed() const { return m_failed; }

    void Restart() { *this = {}; }
    /// Continues, on whatever session, from where another walk stands.
    void TakePositionOf(const CNameWalk& other);

private:
    bool MayTryAgain();

    std::optional<orvex::DirectoryListing> m_listing;
    std::unordered_set<std::string> m_delivered;
    Status m_ending = VEV_OK;
    bool m_failed = false;
    size_t m_lastLossAt = 0;
    int m_lossesInARow = 0;
};

} // namespace ole
