// The properties of a user.
#pragma once

#include "modules/objects/nicknames/nicknames_page.h"
#include "modules/objects/security/login_restrictions_page.h"
#include "modules/objects/security/login_times_page.h"
#include "modules/user/mail/mailbox_page.h"
#include "modules/user/sheet/password_page.h"
#include "modules/user/sheet/profile_page.h"
#include "modules/user/sheet/summary_page.h"

namespace user {

using CLoginRest = modules::CLoginRestrictionsPage;
using CLoginLoc = modules::CLoginTimesPage;

/// The operations with which a caller asks for a page. Any other opens the Summary.
enum PageCode : uint16_t {
    kSummaryPage = 2001,
    kProfilePage = 2003,
    kPasswordPage = 2005,
    kLoginRestrictionsPage = 2006,
    kLoginTimesPage = 2007,
    kNicknamesPage = 2702,
};

class CUserPropertySheet : public modules::CObjectSheet {
public:
    CUserPropertySheet();

    int16_t Show(const std::string& name, uint16_t operation) override;
    std::string GetItemName() const override { return m_name; }
    std::string GetErrorString() const override { return m_document.GetErrorString(); }

private:
    void AddPages() override;
    void OnInitDialog() override;
    bool CommitChanges() override { return m_security.CommitChanges(); }
    appfw::CPropertyPage& PageFor(uint16_t operation);

    std::string m_name;
    CUserDocument m_document;
    UserSecurity m_security{m_document};

    CUserSummary m_summary{m_document};
    CProfile m_profile{m_document, m_security};
    CPassword m_password{m_document, m_security};
    CLoginRest m_loginRestrictions;
    CLoginLoc m_loginTimes;
    modules::CNickNicknamesPage m_nicknames;
    CZelMailSummaryPage m_mailbox{m_document};
};

} // namespace user
