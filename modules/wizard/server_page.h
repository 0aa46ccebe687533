// The page that chooses the server which is to run the new service.
#pragma once

#include "modules/wizard/service_wizard.h"

namespace wizard {

class CNewServerList : public CWizardPage {
public:
    CNewServerList(modules::CZelServiceDoc& document, UINT comboBox);

protected:
    /// A module's own check, once the server is the document's and the user is known to administer it. It explains its
    /// refusal itself.
    virtual bool IsSuitable([[maybe_unused]] const std::string& server) { return true; }

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    bool OnSetActive() override;
    appfw::WizardStep OnWizardNext() override;

    void FillServerList() const;
    bool Accept();

    UINT m_comboBox;
    std::string m_server;
};

} // namespace wizard
