// The wizard that gives an object a nickname.
#pragma once

#include "automation/client/nickname_driver.h"
#include "modules/objects/home_group.h"
#include "modules/objects/one_page_wizard.h"

namespace nickname {

class CNewNickName : public modules::CSingleWizardPage {
public:
    CNewNickName();

    void SetHomeGroup(modules::HomeGroup home) { m_home = std::move(home); }

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    bool OnWizardFinish() override;

    void CompleteName(UINT id) const;
    /// These two answer false after a message.
    bool RealNameExists() const;
    bool CreateNickname();

    dirvale::CDirvaleNickNameDriver m_created;
    /// What an earlier try found free, and may have created.
    std::string m_claimed;
    modules::HomeGroup m_home;
    std::string m_nickname;
    std::string m_realName;
};

class CNickNameWizard : public modules::COnePageWizard<CNewNickName> {
public:
    CNickNameWizard();

    /// Names are completed with the container's group, or else with the administrator's own.
    int16_t Show(const std::string& container, uint16_t operation) override;
};

} // namespace nickname
