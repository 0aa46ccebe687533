// The property sheet of a service of any type.
#pragma once

#include "modules/framework/service/sheet/service_sheet.h"
#include "modules/service/config_page.h"

namespace service {

class CZelSvcPropertySheet : public modules::CServiceSheetOf<modules::CZelServiceDoc> {
private:
    void AddPages() override;

    CZelServiceConfig m_configuration{m_document};
};

} // namespace service
