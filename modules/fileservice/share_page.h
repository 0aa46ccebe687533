// The wizard's page that chooses between a single share and a group share.
#pragma once

#include "modules/fileservice/document.h"
#include "platform/appfw/property_sheet.h"

namespace fileservice {

class CNewSharePage : public appfw::CPropertyPage {
public:
    explicit CNewSharePage(CZelFSDoc& document);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override { EnableName(); }
    appfw::WizardStep OnWizardNext() override;
    void EnableName() const;

    CZelFSDoc& m_document;
    bool m_isGroupShare = false;
    std::string m_name;
};

} // namespace fileservice
