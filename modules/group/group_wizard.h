// The wizard that creates a group.
#pragma once

#include "modules/objects/group_creation.h"
#include "modules/objects/one_page_wizard.h"
#include "modules/objects/server_combo_box.h"

namespace group {

class CNewGroupPage : public modules::CSingleWizardPage {
public:
    CNewGroupPage();

    void SetOrganization(std::string organization) { m_organization = std::move(organization); }

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    bool OnWizardFinish() override;
    std::string FullName() const;

    modules::CServerComboBox m_servers;
    modules::GroupCreation m_creation;
    std::string m_organization;
    std::string m_server;
};

class CGroupWizard : public modules::COnePageWizard<CNewGroupPage> {
public:
    CGroupWizard();

    /// The group goes into the container's organization, or else into the administrator's own.
    int16_t Show(const std::string& container, uint16_t operation) override;
};

} // namespace group
