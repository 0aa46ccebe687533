// The first page of a service's sheet: what and where it is, whether it runs, and the button that starts or stops it.
#pragma once

#include "modules/framework/service/service_doc.h"
#include "platform/appfw/property_sheet.h"
#include "platform/base/handle.h"

namespace modules {

class CZelSvcSummaryPage : public appfw::CPropertyPage {
public:
    enum class Variant {
        Usual,
        /// Has the button "Manage Mail", which an administrator can use while the service runs. It never refreshes by
        /// itself: it gives a start or stop a moment, and then asks once.
        Mail,
    };

    explicit CZelSvcSummaryPage(CZelServiceDoc& document, Variant variant = Variant::Usual);

    /// Gives the usual variant a button for administrators. Call it before the sheet is shown.
    void OfferTool(const appfw::Text& label, std::function<void()> run);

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
    void OnSummaryManageMail();

    CZelServiceDoc& m_document;
    Variant m_variant;
    bool m_isAdministrator = false;
    std::string m_description;
    std::optional<std::string> m_savedDescription;
    std::string m_toolLabel;
    base::KernelHandle m_tool;
    /// In milliseconds; 0 when the page refreshes only on request.
    DWORD m_interval = 0;
    /// A start was requested, and the service does not run yet.
    bool m_pending = false;
    bool m_buttonStops = false;
};

} // namespace modules
