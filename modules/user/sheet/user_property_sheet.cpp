#include "modules/user/sheet/user_property_sheet.h"

#include "modules/user/resource.h"

namespace user {
namespace {

constexpr CLoginRest::Ids kLoginRestrictionsIds{
    .dialog = IDD_LOGIN_RESTRICTIONS,
    .choice = {IDC_GROUP_LEVEL, IDC_USER_LEVEL},
    .clients = {IDC_DOS, IDC_OS2, IDC_MACINTOSH, IDC_FOREIGN_DOS},
    .noLimit = IDC_NO_SESSION_LIMIT,
    .hasLimit = IDC_HAS_SESSION_LIMIT,
    .sessions = IDC_SESSIONS,
    .locations = IDC_LOCATIONS,
    .addLocation = IDC_ADD_LOCATION,
    .removeLocation = IDC_REMOVE_LOCATION,
    .addDialog = {IDD_ADD_LOCATION, IDC_SERVER, IDC_LINK, IDC_NODE},
    .headings = {IDS_SYSTEM_HEADING, IDS_SERVER_HEADING, IDS_LINK_HEADING, IDS_NODE_HEADING},
    .systemName = IDS_SYSTEM_NAME,
    .tooManyLocations = IDS_TOO_MANY_LOCATIONS,
};

constexpr CLoginLoc::Ids kLoginTimesIds{
    .dialog = IDD_LOGIN_TIMES,
    .choice = {IDC_GROUP_LEVEL, IDC_USER_LEVEL},
    .gridPlace = IDC_GRID_PLACE,
    .clear = IDC_CLEAR_TIMES,
    .askToLogOut = IDC_ASK_LOGOUT,
    .forceToLogOut = IDC_FORCE_LOGOUT,
    .firstGridLabel = IDS_HOUR,
    .noRanges = IDS_NO_RANGES,
    .tooManyRanges = IDS_TOO_MANY_RANGES,
};

constexpr modules::CNickNicknamesPage::Ids kNicknamesIds{
    .dialog = IDD_NICKNAMES,
    .objectName = IDC_OBJECT_NAME,
    .group = IDC_SEARCH_GROUP,
    .search = IDC_SEARCH,
    .found = IDC_NICKNAMES,
    .incompleteNote = IDC_INCOMPLETE,
    .noneFound = IDS_NO_NICKNAMES,
    .noMoreFound = IDS_NO_MORE_NICKNAMES,
};

} // namespace

CUserPropertySheet::CUserPropertySheet()
    : CObjectSheet(IDS_USER_PROPERTIES), m_loginRestrictions(kLoginRestrictionsIds, m_security),
      m_loginTimes(kLoginTimesIds, m_security), m_nicknames(kNicknamesIds)
{
}

int16_t CUserPropertySheet::Show(const std::string& name, uint16_t operation)
{
    if (!m_document.Open(name))
        return appfw::kNotShown;
    // The given name may have become another user's nickname.
    m_name = m_document.User().UserName();
    SetTitle(appfw::LoadText(IDS_PROPERTIES_OF) + m_name);
    return RunPages(&PageFor(operation));
}

void CUserPropertySheet::AddPages()
{
    AddPage(m_summary);
    AddPage(m_profile);
    AddPage(m_password);
    AddPage(m_loginRestrictions);
    AddPage(m_loginTimes);
    AddPage(m_nicknames);
    AddPage(m_mailbox);
}

void CUserPropertySheet::OnInitDialog()
{
    CObjectSheet::OnInitDialog();
    SetIcon(IDI_USER);
}

appfw::CPropertyPage& CUserPropertySheet::PageFor(uint16_t operation)
{
    switch (operation) {
    case kProfilePage:
        return m_profile;
    case kPasswordPage:
        return m_password;
    case kLoginRestrictionsPage:
        return m_loginRestrictions;
    case kLoginTimesPage:
        return m_loginTimes;
    case kNicknamesPage:
        return m_nicknames;
    case kSummaryPage:
    default:
        return m_summary;
    }
}

} // namespace user
