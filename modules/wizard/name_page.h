// The first page: the new service's name and description.
#pragma once

#include "modules/wizard/service_wizard.h"

namespace wizard {

/// Beeps at the characters that a file service's name may not hold.
class CServiceNameEdit : public appfw::CEdit {
public:
    CServiceNameEdit();
};

class CNewServiceName : public CWizardPage {
public:
    struct Layout {
        UINT name;
        UINT description;
        bool filtersCharacters = false;
    };

    CNewServiceName(modules::CZelServiceDoc& document, const Layout& layout);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    bool OnSetActive() override;
    appfw::WizardStep OnWizardNext() override;

    /// Completes the name in its edit as far as possible, and tells whether it may be used.
    bool ValidateName(bool report);
    void SelectName() const;

    Layout m_layout;
    CServiceNameEdit m_nameEdit;
    std::string m_name;
    std::string m_description;
};

} // namespace wizard
