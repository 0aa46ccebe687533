// The Rebuild / Schedule page: when the service rebuilds its database, and the requests that act at once.
#pragma once

#include "modules/dvda/pages/dvda_page.h"

namespace dvda {

class CDvdaSchedulePage : public CDvdaPage {
public:
    explicit CDvdaSchedulePage(CZelDVDADoc& document);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void Load() override;
    bool Store() override;
    bool OnKillActive() override;

    void ExchangeHour(appfw::DataExchange& data, size_t day);
    void EnableControls() const;
    void CopyDailyHour();
    void LeaveRequest(Setting request);
    void RebuildNow();
    void RebuildAtNextStart(Setting request);

    /// Until then the edits stay empty.
    bool m_wasRead = false;
    RebuildHours m_hours{};
    QuietPeriods m_periods;
    /// Nothing while it is not known what is stored.
    std::optional<QuietPeriods> m_savedPeriods;
};

} // namespace dvda
