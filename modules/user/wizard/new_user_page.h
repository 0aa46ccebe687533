// The wizard's first page: who the user is, and what is to be copied from another.
#pragma once

#include "modules/user/typed_values.h"
#include "modules/user/wizard/user_creation.h"
#include "platform/appfw/property_sheet.h"

namespace user {

class CNewUserPage : public appfw::CPropertyPage {
public:
    CNewUserPage();

    void SetHomeGroup(HomeGroup home) { m_home = std::move(home); }

    /// These hold once Next has been accepted.
    const NewUser& Entries() const { return m_entries; }
    TypedPassword Password() const;

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    appfw::WizardStep OnWizardNext() override;

    void ListCollections() const;
    void EnableSource() const;
    void CompleteName(UINT id) const;
    void Browse() const;
    appfw::WizardStep Refuse(UINT id, UINT complaint) const;

    HomeGroup m_home;
    NewUser m_entries;
};

} // namespace user
