#include "modules/service/property_sheet.h"

#include "modules/service/resource.h"

namespace service {

namespace category = modules::category;

CZelSvcPropertySheet::CZelSvcPropertySheet() : CItemSheet(IDS_PROPERTIES_OF) {}

int16_t CZelSvcPropertySheet::Show(const std::string& name, uint16_t)
{
    SetTitle(appfw::LoadText(IDS_PROPERTIES_OF) + name);
    m_document.SetServiceName(name);
    if (m_document.GetObjectErrorCode() == dirvale::kNotConnected) {
        appfw::ShowMessage(dirvale::kNotConnectedText);
        return appfw::kNotShown;
    }
    // Without its record there is no telling which pages a service has, or whether it may be stopped.
    if (!m_document.IsServiceName() || m_document.GetServiceInfo() != VEV_OK) {
        appfw::ShowMessage(appfw::FormatText(IDS_NOT_LOCATED, name));
        return appfw::kNotShown;
    }
    return RunPages();
}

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
