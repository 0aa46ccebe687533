// The wizard's drive page, on which a folder of a Windows NT server can be chosen too.
#pragma once

#include "modules/fileservice/document.h"
#include "modules/wizard/drive_page.h"

namespace fileservice {

class CZelSelectDrivePage : public wizard::CDrivePage {
public:
    explicit CZelSelectDrivePage(CZelFSDoc& document);

private:
    bool OnSetActive() override;
    bool FillDriveList() override;
    bool AcceptPath(std::string& path) override { return CZelFSDoc::VerifyDirectory(path); }
    void OnBrowse();

    CZelFSDoc& m_files;
};

} // namespace fileservice
