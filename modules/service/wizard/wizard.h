// The wizard that creates a service of any type.
#pragma once

#include "modules/service/wizard/kind_page.h"
#include "modules/wizard/name_page.h"

namespace service {

class CZelSvcWizard : public wizard::CServiceWizard {
public:
    CZelSvcWizard();

    modules::CZelServiceDoc& GetDocument() { return m_document; }

private:
    void AddPages() override;

    modules::CZelServiceDoc m_document;
    wizard::CNewServiceName m_name;
    CNewServiceBase m_kind{m_document};
};

} // namespace service
