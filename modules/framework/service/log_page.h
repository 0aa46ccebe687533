// The Logs page: what a service logs and forwards, and reports of its log.
#pragma once

#include "modules/framework/service/service_doc.h"
#include "platform/appfw/property_sheet.h"

namespace modules {

class CZelServiceLogPage : public appfw::CPropertyPage {
public:
    explicit CZelServiceLogPage(CZelServiceDoc& document);

private:
    /// A combo box and the mask behind it.
    struct MaskChoice {
        UINT control;
        bool (CZelServiceDoc::*write)(uint32_t);
        std::optional<uint32_t> stored;
        /// The list cannot show every mask, so only what the administrator chose is ever written.
        bool chosen = false;
    };

    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    bool OnApply() override;

    void LoadLevels();
    bool Store(MaskChoice& choice);
    /// Enables the report's controls to suit both check boxes, so it serves the viewer's too.
    void OnSaveFile();
    void OnBrowse();
    void OnFlushLogs();
    void OnGenerateLog();
    bool SaveFile();

    CZelServiceDoc& m_document;
    MaskChoice m_logLevel;
    MaskChoice m_eventLevel;
    bool m_mayReport = false;
    bool m_view = true;
    bool m_save = false;
    std::string m_fileName;
};

} // namespace modules
