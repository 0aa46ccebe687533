// The page that chooses one of the server's programs.
#pragma once

#include "modules/service/wizard/branching_page.h"

namespace service {

/// Sets the program, or none, and forgets whatever was chosen for the one before.
void ChooseProgram(modules::CZelServiceDoc& document, const VEV_PROG_DESC* program);

class CNewServiceType : public CBranchingPage {
public:
    explicit CNewServiceType(modules::CZelServiceDoc& document);

private:
    bool OnSetActive() override;
    appfw::WizardStep OnWizardBack() override;
    appfw::WizardStep OnWizardNext() override;

    void ListPrograms();
    /// False when a service of this category cannot be created.
    bool AddPagesFor(int16_t kind);
    appfw::CListBox Programs() const;

    std::string m_listedServer;
    /// In the order of the list.
    std::vector<VEV_PROG_DESC> m_programs;
    /// The line that the following pages, if there are any, were added for.
    int m_followed = -1;
};

} // namespace service
