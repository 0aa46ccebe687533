// The property sheet of a directory-assistance service.
#pragma once

#include "modules/dvda/pages/advanced_page.h"
#include "modules/dvda/pages/attributes_page.h"
#include "modules/dvda/pages/download_enumerate_page.h"
#include "modules/dvda/pages/exclusions_page.h"
#include "modules/dvda/pages/inclusion_page.h"
#include "modules/dvda/pages/satellite_downloads_page.h"
#include "modules/dvda/pages/schedule_page.h"
#include "modules/dvda/pages/server_list_page.h"
#include "modules/dvda/pages/sorting_page.h"
#include "modules/dvda/pages/summary_page.h"
#include "modules/dvda/pages/user_list_page.h"
#include "modules/framework/item_sheet.h"
#include "modules/framework/service/log_page.h"

namespace dvda {

// Owns one document and all the pages that work on it, so that they share a single reading of the
// service and its configuration. The pages are members rather than made on demand, and AddPages
// decides which of them the user sees.
class CDvdaPropertySheet : public modules::CItemSheet {
public:
    CDvdaPropertySheet();

    /// `operation` is the code of the page to start on.
    int16_t Show(const std::string& name, uint16_t operation) override;

private:
    void AddPages() override;
    // Gives the Summary page for an unknown code, and so never null.
    appfw::CPropertyPage* PageOf(uint16_t code);

    // Must stay above the pages. Members are built in the order of their declaration and destroyed
    // in reverse, so the document is there before a page takes a reference to it and outlives them
    // all.
    CZelDVDADoc m_document;
    CZelSvcSummaryPage m_summary{m_document};
    CZelUserListPage m_users{m_document};
    modules::CZelServiceLogPage m_logs{m_document};
    CDvdaInclusionPage m_inclusions{m_document};
    CDvdaExclusionsPage m_exclusions{m_document};
    CDvdaSchedulePage m_schedule{m_document};
    // Built for every service, like m_satelliteDownloads below, though AddPages adds just one of
    // the two.
    CDvdaServerListPage m_serverList{m_document};
    CDvdaSatelliteDownloadsPage m_satelliteDownloads{m_document};
    CDvdaAttributesPage m_attributes{m_document};
    CDvdaSortingPage m_sorting{m_document};
    CDvdaConfigAttrPage m_advanced{m_document};
    CDvdaDLEnumPage m_downloadEnumerate{m_document};
};

} // namespace dvda
