// The Summary page: the service's role and state, and the button that starts or stops it.
#pragma once

#include "modules/dvda/pages/dvda_page.h"

namespace dvda {

class CZelSvcSummaryPage : public CDvdaPage {
public:
    explicit CZelSvcSummaryPage(CZelDVDADoc& document);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void Load() override;
    bool Store() override;
    bool OnSetActive() override;
    bool OnKillActive() override;

    void UpdateStatus();
    /// Runs with the timer stopped, so that no refresh comes inside a call or behind a message.
    void WithoutTimer(void (CZelSvcSummaryPage::*action)());
    void ScheduleRefresh() const;
    void StartOrStop();

    std::string m_description;
    std::optional<std::string> m_savedDescription;
    bool m_buttonStops = false;
};

} // namespace dvda
