#include "modules/framework/service/sheet/service_sheet.h"

#include "modules/framework/service/resource.h"
#include "modules/framework/service/sheet/resource.h"

namespace modules {

CServiceSheet::CServiceSheet() : CItemSheet(IDS_PROPERTIES_OF) {}

int16_t CServiceSheet::Show(const std::string& name, uint16_t)
{
    CZelServiceDoc& document = GetDocument();
    document.SetServiceName(name);
    const int32_t binding = document.GetObjectErrorCode();
    if (binding == dirvale::kNotConnected) {
        appfw::ShowMessage(dirvale::kNotConnectedText);
        return appfw::kNotShown;
    }
    // Without its record there is no telling which pages a service has, or whether it may be stopped.
    if (!document.IsServiceName() || document.GetServiceInfo() != VEV_OK) {
        ReportNotLocated(name);
        return appfw::kNotShown;
    }
    if (binding != VEV_OK)
        appfw::ShowMessage(appfw::FormatText(IDS_PARTLY_READ, document.GetErrorString(binding)));
    SetTitle(appfw::LoadText(IDS_PROPERTIES_OF) + document.GetServiceName());
    return RunPages();
}

void CServiceSheet::ReportNotLocated(const std::string& name)
{
    appfw::ShowMessage(appfw::FormatText(IDS_NOT_LOCATED, name));
}

} // namespace modules
