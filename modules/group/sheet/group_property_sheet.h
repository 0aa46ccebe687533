// The properties of a group.
#pragma once

#include "modules/group/sheet/group_security.h"
#include "modules/group/sheet/replica_page.h"
#include "modules/group/sheet/summary_page.h"
#include "modules/objects/security/login_restrictions_page.h"
#include "modules/objects/security/login_times_page.h"
#include "modules/objects/security/password_rules_page.h"

namespace group {

using CGrpPasswordPage = modules::CPasswordRulesPage;
using CGrpLoginRestrictions = modules::CLoginRestrictionsPage;
using CGrpLoginTimes = modules::CLoginTimesPage;

/// The operations with which a caller asks for a page. Any other opens the Summary.
enum PageCode : uint16_t {
    kSummaryPage = 2100,
    kSitesPage = 2101,
    kPasswordPage = 2102,
    kLoginRestrictionsPage = 2103,
    kLoginTimesPage = 2104,
};

class CGroupPropertySheet : public modules::CObjectSheet {
public:
    CGroupPropertySheet();

    int16_t Show(const std::string& name, uint16_t operation) override;
    std::string GetErrorString() const override { return m_document.GetErrorString(); }

private:
    void AddPages() override;
    void OnInitDialog() override;
    bool CommitChanges() override { return m_security.CommitChanges() && m_sites.CommitShadows(); }
    appfw::CPropertyPage& PageFor(uint16_t operation);

    CGroupDoc m_document;
    GroupSecurity m_security{m_document};

    CSummaryPage m_summary{m_document};
    CReplicaPage m_sites{m_document};
    CGrpPasswordPage m_password;
    CGrpLoginRestrictions m_loginRestrictions;
    CGrpLoginTimes m_loginTimes;
};

} // namespace group
