// The wizard that creates a file service, and the sheet that takes its place at the end.
#pragma once

#include "modules/fileservice/create_page.h"
#include "modules/fileservice/drive_page.h"
#include "modules/fileservice/share_page.h"
#include "modules/framework/service/sheet/service_sheet.h"
#include "modules/wizard/name_page.h"
#include "modules/wizard/server_page.h"

namespace fileservice {

using CZelFSPropertySheet = modules::CServiceSheetOf<CZelFSDoc>;

/// Accepts only a server that has a program for file services.
class CFileServerList : public wizard::CNewServerList {
public:
    explicit CFileServerList(CZelFSDoc& document);

private:
    bool IsSuitable(const std::string& server) override;

    CZelFSDoc& m_files;
};

class CZelSvcWizard : public wizard::CServiceWizard {
public:
    CZelSvcWizard();

    int16_t Show(const std::string& container, uint16_t operation) override;
    CZelFSDoc& GetDocument() { return m_document; }

private:
    void AddPages() override;

    CZelFSDoc m_document;
    wizard::CNewServiceName m_name;
    CFileServerList m_server{m_document};
    CZelSelectDrivePage m_drive{m_document};
    CNewSharePage m_share{m_document};
    CNewCreateAndStart m_create{m_document};
};

} // namespace fileservice
