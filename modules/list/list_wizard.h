// The wizard that creates a list, and then opens it.
#pragma once

#include "modules/list/list_document.h"
#include "modules/objects/one_page_wizard.h"

namespace list {

class CWizardPage1 : public modules::CSingleWizardPage {
public:
    CWizardPage1();

    void SetHomeGroup(modules::HomeGroup home) { m_home = std::move(home); }
    /// Once the list has been created.
    std::string ListName() const { return m_list.ListName(); }

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    bool OnSetActive() override;
    bool OnWizardFinish() override;

    bool ClaimName(const std::string& name);

    dirvale::CDirvaleListDriver m_list;
    /// What an earlier try found free, and may have created.
    std::string m_claimed;
    modules::HomeGroup m_home;
    std::string m_name;
    std::string m_description;
};

class CListWizard : public modules::COnePageWizard<CWizardPage1> {
public:
    CListWizard();

    /// The name is completed with as much as the container's own name tells.
    int16_t Show(const std::string& container, uint16_t operation) override;
};

} // namespace list
