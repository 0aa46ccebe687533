// A page whose choice decides which pages follow it.
#pragma once

#include "modules/wizard/service_wizard.h"

namespace service {

class CBranchingPage : public wizard::CWizardPage {
public:
    ~CBranchingPage() override { RemoveFollowers(); }

protected:
    using CWizardPage::CWizardPage;

    /// Adds a page of its own to the end of the wizard.
    template <typename Page, typename... Arguments>
    void Follow(Arguments... arguments)
    {
        Sheet().AddPage(*m_followers.emplace_back(std::make_unique<Page>(m_document, arguments...)));
    }

    bool HasFollowers() const { return !m_followers.empty(); }

    /// Theirs go with them.
    void RemoveFollowers()
    {
        for (; HasFollowers(); m_followers.pop_back())
            Sheet().RemovePage(*m_followers.back());
    }

private:
    std::vector<std::unique_ptr<appfw::CPropertyPage>> m_followers;
};

} // namespace service
