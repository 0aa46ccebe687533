// The page that asks whether the service runs on a server or on a workstation.
#pragma once

#include "modules/service/wizard/branching_page.h"

namespace service {

class CNewServiceBase : public CBranchingPage {
public:
    explicit CNewServiceBase(modules::CZelServiceDoc& document);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    appfw::WizardStep OnWizardNext() override;

    bool m_isPcBased = false;
    /// The choice that the following pages were added for.
    std::optional<bool> m_followed;
};

} // namespace service
