#pragma once

#include "installer/wizard/wizard_page.h"

namespace installer {

class CDirectoryPage : public CWizardPage {
public:
    CDirectoryPage(CInstallApp& app, PageId id, PageId followUp);

private:
    void OnInitDialog() override;
    PageId Continue() override;
    void Browse();
};

} // namespace installer
