// The page that makes a directory-assistance service a master or a satellite.
#pragma once

#include "modules/service/wizard/branching_page.h"

namespace service {

class CZelNewDvdaPage : public CBranchingPage {
public:
    explicit CZelNewDvdaPage(modules::CZelServiceDoc& document);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    appfw::WizardStep OnWizardBack() override;
    appfw::WizardStep OnWizardNext() override;

    bool m_isMaster = false;
};

} // namespace service
