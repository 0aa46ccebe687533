// The Configuration page: the text that a service reads its settings from.
#pragma once

#include "modules/framework/service/service_doc.h"
#include "platform/appfw/property_sheet.h"

namespace service {

/// In a wizard it only hands the text to the document, since the service does not exist yet.
class CZelServiceConfig : public appfw::CPropertyPage {
public:
    explicit CZelServiceConfig(modules::CZelServiceDoc& document);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    bool OnApply() override;
    appfw::WizardStep OnWizardNext() override;

    modules::CZelServiceDoc& m_document;
    std::string m_text;
    appfw::CMultiLineEdit m_edit;
};

} // namespace service
