// The last page: it lists what was chosen, creates the service at Next, and reports each step.
#pragma once

#include "modules/wizard/service_wizard.h"

namespace wizard {

class CCreatePage : public CWizardPage {
public:
    struct ProgramLines {
        UINT name;
        UINT description;
        UINT category;
        UINT count;
        UINT enabled;
        UINT disabled;
        UINT directory;
    };

    struct Layout {
        UINT startBox;
        UINT statusList;
        // Strings
        UINT nameLine;
        UINT descriptionLine;
        UINT finish;
        ProgramLines program;
    };

    CCreatePage(modules::CZelServiceDoc& document, const Layout& layout);

protected:
    /// The lines that follow the name and the description.
    virtual void ListChoices() = 0;
    virtual bool CanBeStarted() = 0;
    /// Stores what only a new service can be given. False, after listing the failure, has Next try again.
    virtual bool Configure() { return true; }
    /// What is left to do once the service exists. A failure is one more line, and does not undo the service.
    virtual void OnCreated(bool start) = 0;

    /// Shows it at once, since the next step may take a while.
    void AddStatusLine(const appfw::Text& line) const;
    void ListProgram(const VEV_PROG_DESC& program) const;

private:
    bool OnSetActive() override;
    appfw::WizardStep OnWizardNext() override;
    bool Create();
    void OfferFinish() const;

    Layout m_layout;
    bool m_created = false;
    bool m_configured = false;
};

} // namespace wizard
