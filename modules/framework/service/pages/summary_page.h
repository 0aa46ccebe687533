// The first page of a service's sheet: what and where it is, whether it runs, and the button that starts or stops it.
#pragma once

#include "modules/framework/service/service_doc.h"
#include "platform/appfw/property_sheet.h"

namespace modules {

class CZelSvcSummaryPage : public appfw::CPropertyPage {
public:
    explicit CZelSvcSummaryPage(CZelServiceDoc& document);

    /// Shows a further button, which an administrator can use while the service runs. Call it before the sheet opens.
    void OfferTool(const appfw::Text& caption, std::function<void()> start);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    bool OnSetActive() override;
    bool OnKillActive() override;
    bool OnApply() override;

    void ShowCategory();
    void UpdateStatus();
    void ShowActivity(bool known) const;
    void ScheduleRefresh() const;
    void OnTimer();
    void OnStartstop();

    CZelServiceDoc& m_document;
    bool m_isAdministrator = false;
    std::string m_description;
    std::string m_savedDescription;
    std::string m_toolCaption;
    /// In milliseconds; 0 when the page refreshes only on request.
    DWORD m_interval = 0;
    /// A start was requested, and the service does not run yet.
    bool m_pending = false;
    bool m_buttonStops = false;
};

} // namespace modules
