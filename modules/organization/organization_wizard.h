// The wizard that creates an organization, by creating its first group.
#pragma once

#include "modules/objects/group_creation.h"
#include "modules/objects/one_page_wizard.h"
#include "modules/objects/server_combo_box.h"

namespace organization {

class CNewOrgPage : public modules::CSingleWizardPage {
public:
    CNewOrgPage();

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    bool OnWizardFinish() override;
    /// These two answer false after a message.
    bool IsNewOrganization() const;
    bool RefuseAsExisting() const;

    modules::CServerComboBox m_servers;
    modules::GroupCreation m_creation;
    std::string m_organization;
    std::string m_firstGroup;
    std::string m_server;
};

class COrgWizard : public modules::COnePageWizard<CNewOrgPage> {
public:
    COrgWizard();

    int16_t Show(const std::string&, uint16_t) override { return RunPages(); }
};

} // namespace organization
