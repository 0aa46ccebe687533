#include "automation/server/directory/name_walk.h"

namespace ole {
namespace {

constexpr int kMostLossesInARow = 10;

} // namespace

std::optional<std::string> CNameWalk::Next(CDirectorySession& session, const Start& start)
{
    for (;;) {
        if (!m_listing || !session.IsOpen()) {
            m_ending = session.Ensure();
            m_failed = m_ending != VEV_OK;
            if (m_failed)
                return std::nullopt;
            m_listing = start();
        }
        while (const char* name = m_listing->Next()) {
            if (m_delivered.emplace(name).second)
                return name;
        }

        m_ending = m_listing->Ending();
        m_failed = m_listing->Status() != VEV_OK;
        if (m_failed)
            m_listing.reset();
        if (m_ending != VEV_DV_SESSION_LOST || !MayTryAgain())
            return std::nullopt;
        session.Close();
    }
}

bool CNameWalk::MayTryAgain()
{
    m_lossesInARow = m_lastLossAt == m_delivered.size() ? m_lossesInARow + 1 : 0;
    m_lastLossAt = m_delivered.size();
    return m_lossesInARow < kMostLossesInARow;
}

void CNameWalk::TakePositionOf(const CNameWalk& other)
{
    Restart();
    m_delivered = other.m_delivered;
}

} // namespace ole
