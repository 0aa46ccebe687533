#include "modules/group/sheet/group_property_sheet.h"

#include "lib/wire/outcome.h"

namespace group {
namespace {

constexpr modules::SecurityChoiceIds kChoiceIds{.inherited = IDC_DEFAULT_LEVEL, .own = IDC_GROUP_LEVEL};

constexpr CGrpPasswordPage::Ids kPasswordIds{
    .dialog = IDD_PASSWORD,
    .choice = kChoiceIds,
    .noMinimum = IDC_NO_MINIMUM,
    .hasMinimum = IDC_HAS_MINIMUM,
    .length = IDC_LENGTH,
    .lengthUnit = IDC_LENGTH_UNIT,
    .neverExpires = IDC_NEVER_EXPIRES,
    .expires = IDC_PASSWORD_EXPIRES,
    .weeks = IDC_WEEKS,
    .weeksUnit = IDC_WEEKS_UNIT,
    .forceChange = IDC_FORCE_CHANGE,
    .editProfile = IDC_EDIT_PROFILE,
    .changePassword = IDC_CHANGE_PASSWORD,
};

constexpr CGrpLoginRestrictions::Ids kLoginRestrictionsIds{
    .dialog = IDD_LOGIN_RESTRICTIONS,
    .choice = kChoiceIds,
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

constexpr CGrpLoginTimes::Ids kLoginTimesIds{
    .dialog = IDD_LOGIN_TIMES,
    .choice = kChoiceIds,
    .gridPlace = IDC_GRID_PLACE,
    .clear = IDC_CLEAR_TIMES,
    .askToLogOut = IDC_ASK_LOGOUT,
    .forceToLogOut = IDC_FORCE_LOGOUT,
    .firstGridLabel = IDS_HOUR,
    .noRanges = IDS_NO_RANGES,
    .tooManyRanges = IDS_TOO_MANY_RANGES,
};

} // namespace

CGroupPropertySheet::CGroupPropertySheet()
    : CObjectSheet(IDS_PROPERTIES_OF), m_password(kPasswordIds, m_security),
      m_loginRestrictions(kLoginRestrictionsIds, m_security), m_loginTimes(kLoginTimesIds, m_security)
{
}

int16_t CGroupPropertySheet::Show(const std::string& name, uint16_t operation)
{
    // The sheet opens in any case. Its defaults must not pass for the settings of a group that may exist, though.
    if (!m_document.Open(name) && !wire::MeansNoObject(m_document.Group().ObjectErrorCode()))
        appfw::ShowMessage(GetErrorString());
    SetTitle(appfw::LoadText(IDS_PROPERTIES_OF) + name);
    return RunPages(&PageFor(operation));
}

void CGroupPropertySheet::AddPages()
{
    AddPage(m_summary);
    AddPage(m_sites);
    AddPage(m_password);
    AddPage(m_loginRestrictions);
    AddPage(m_loginTimes);
}

void CGroupPropertySheet::OnInitDialog()
{
    CObjectSheet::OnInitDialog();
    SetIcon(IDI_GROUP);
}

appfw::CPropertyPage& CGroupPropertySheet::PageFor(uint16_t operation)
{
    switch (operation) {
    case kSitesPage:
        return m_sites;
    case kPasswordPage:
        return m_password;
    case kLoginRestrictionsPage:
        return m_loginRestrictions;
    case kLoginTimesPage:
        return m_loginTimes;
    case kSummaryPage:
    default:
        return m_summary;
    }
}

} // namespace group
