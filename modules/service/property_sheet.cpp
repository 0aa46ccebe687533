#include "modules/service/property_sheet.h"

namespace service {

namespace category = modules::category;

void CZelSvcPropertySheet::AddPages()
{
    const int16_t kind = m_document.GetProgCat();
    AddPage(m_summary);
    if (kind != category::kServer)
        AddPage(m_users);
    if (kind != category::kDirectory && kind != category::kMail && kind != category::kServer &&
        kind != category::kLogin)
        AddPage(m_configuration);
    if (kind != category::kPcBased)
        AddPage(m_logs);
}

} // namespace service
