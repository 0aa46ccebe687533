/*
 * Opens the sheet of one service. Show binds the document to the name, reads what the pages need
 * and then runs them, starting on the page that the operation code picks. AddPages suits the set
 * of pages to the service, by its role and by the revision of its server.
 */
#include "modules/dvda/property_sheet.h"

#include "modules/dvda/resource.h"

namespace dvda {

CDvdaPropertySheet::CDvdaPropertySheet() : CItemSheet(IDS_SHEET_CAPTION) {}

int16_t CDvdaPropertySheet::Show(const std::string& name, uint16_t operation)
{
    m_document.SetServiceName(name);
    const int32_t binding = m_document.GetObjectErrorCode();
    // A missing connection is the one error that keeps the sheet from opening. Any other is
    // reported, and the sheet goes on with what could be read.
    if (binding == dirvale::kNotConnected) {
        appfw::ShowMessage(dirvale::kNotConnectedText);
        return appfw::kNotShown;
    }
    if (binding != VEV_OK)
        appfw::ShowMessage(appfw::FormatText(IDS_PARTLY_READ, m_document.GetErrorString(binding)));
    // Whatever fails here, the sheet opens: each page says what it cannot read.
    m_document.IsServiceName();
    SetTitle(appfw::LoadText(IDS_PROPERTIES_OF) + m_document.GetServiceName());
    // Read before the pages run, as AddPages chooses between two of them by Config().satellite.
    m_document.ReadDvdaConfig();
    m_document.GetServiceInfo();
    return RunPages(PageOf(operation));
}

void CDvdaPropertySheet::AddPages()
{
    AddPage(m_summary);
    AddPage(m_users);
    AddPage(m_logs);
    AddPage(m_inclusions);
    AddPage(m_exclusions);
    AddPage(m_schedule);
    // A satellite gets its downloads page in the place where a master has its server list.
    if (m_document.Config().satellite)
        AddPage(m_satelliteDownloads);
    else
        AddPage(m_serverList);
    AddPage(m_attributes);
    AddPage(m_sorting);
    AddPage(m_advanced);
    if (m_document.GetServerRevision() >= revision::kChosenServers)
        AddPage(m_downloadEnumerate);
}

appfw::CPropertyPage* CDvdaPropertySheet::PageOf(uint16_t code)
{
    // The codes come from the caller of Show. With 2303 the sheet starts on m_users, while a code
    // that is not in the table, such as 0, gives the Summary page.
    const std::pair<uint16_t, appfw::CPropertyPage*> pages[] = {
        {2301, &m_attributes}, {2303, &m_users},    {2304, &m_logs},       {2305, &m_inclusions},
        {2306, &m_exclusions}, {2307, &m_schedule}, {2308, &m_serverList}, {2309, &m_satelliteDownloads},
        {2311, &m_sorting},
    };
    for (const auto& [pageCode, page] : pages) {
        if (pageCode == code)
            return page;
    }
    return &m_summary;
}

} // namespace dvda
