#pragma once

#include "installer/wizard/wizard_page.h"

namespace installer {

class CGroupPage : public CWizardPage {
public:
    CGroupPage(CInstallApp& app, PageId id, PageId followUp);

private:
    void OnInitDialog() override;
    PageId Continue() override;
    void Choose(UINT button) const;
};

} // namespace installer
