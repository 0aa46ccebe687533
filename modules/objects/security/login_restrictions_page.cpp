#include "modules/objects/security/login_restrictions_page.h"

#include <algorithm>

namespace modules {
namespace {

constexpr int16_t kMostSessions = 9;
constexpr int16_t kSuggestedSessions = 6;
/// In characters.
constexpr int kColumnWidths[] = {10, 25, 8, 15};

} // namespace

CLoginRestrictionsPage::CLoginRestrictionsPage(const Ids& ids, SecuritySubject& subject)
    : CSecurityPage(ids.dialog, ids.choice, subject), m_ids(ids)
{
    for (const UINT id : ids.clients)
        OnClick(id, &CLoginRestrictionsPage::ReadClients);
    OnClick(ids.noLimit, &CLoginRestrictionsPage::NoteSessionsChange);
    OnClick(ids.hasLimit, &CLoginRestrictionsPage::NoteSessionsChange);
    OnChange(ids.sessions, &CLoginRestrictionsPage::NoteSessionsChange);
    OnClick(ids.addLocation, &CLoginRestrictionsPage::AddLocation);
    OnClick(ids.removeLocation, &CLoginRestrictionsPage::RemoveLocation);
}

void CLoginRestrictionsPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Radio({m_ids.noLimit, m_ids.hasLimit}, m_hasLimit);
    data.Number(m_ids.sessions, m_sessions, 1, kMostSessions);
}

void CLoginRestrictionsPage::OnInitDialog()
{
    for (size_t column = 0; column < m_ids.headings.size(); ++column)
        List().AddColumn(m_ids.headings[column], kColumnWidths[column]);
    List().StretchLastColumn();
    List().SelectWholeRows();
    CSecurityPage::OnInitDialog();
    if (!IsAdministrator())
        DisablePage();
}

void CLoginRestrictionsPage::Load(const SecuritySettings& settings)
{
    m_restrictions = settings.restrictions;
    const int16_t limit = m_restrictions.maximumSessions;
    m_hasLimit = IsAdministrator() && limit >= 1 && limit <= kMostSessions;
    m_sessions = m_hasLimit ? limit : kSuggestedSessions;
    m_sessionsChanged = false;
    WriteControls();
    EnableItem(m_ids.sessions, m_hasLimit);

    for (int bit = 0; const UINT id : m_ids.clients)
        SetChecked(id, !(m_restrictions.clientMask & 1 << bit++));
    List().Clear();
    for (const dirvale::LoginLocation& place : m_restrictions.locations)
        ShowLocation(place);
}

bool CLoginRestrictionsPage::Collect(SecuritySettings& settings)
{
    if (m_sessionsChanged)
        m_restrictions.maximumSessions = m_hasLimit ? m_sessions : 0;
    settings.restrictions = m_restrictions;
    return true;
}

void CLoginRestrictionsPage::ReadClients()
{
    m_restrictions.clientMask = 0;
    for (int bit = 0; const UINT id : m_ids.clients)
        m_restrictions.clientMask |= !IsChecked(id) << bit++;
    SetUserLevel();
}

void CLoginRestrictionsPage::NoteSessionsChange()
{
    EnableItem(m_ids.sessions, IsChecked(m_ids.hasLimit));
    m_sessionsChanged = true;
    SetUserLevel();
}

int CLoginRestrictionsPage::ShowLocation(const dirvale::LoginLocation& place) const
{
    return List().AddRow({appfw::LoadText(m_ids.systemName), place.server, LinkText(place), place.node});
}

bool CLoginRestrictionsPage::IsNewLocation(const dirvale::LoginLocation& place) const
{
    return std::ranges::count(m_restrictions.locations, place) == 0;
}

void CLoginRestrictionsPage::AddLocation()
{
    auto& locations = m_restrictions.locations;
    if (std::ssize(locations) >= Subject().MaximumLoginLocations()) {
        appfw::ShowMessage(m_ids.tooManyLocations);
        return;
    }
    CAddLoginLocs dialog(m_ids.addDialog, Subject(), Sheet<CObjectSheet>());
    if (dialog.DoModal() != IDOK)
        return;
    const dirvale::LoginLocation& place = dialog.Location();
    if (place.server.empty() || !IsNewLocation(place))
        return;
    locations.push_back(place);
    List().Select(ShowLocation(place));
    SetUserLevel();
}

void CLoginRestrictionsPage::RemoveLocation()
{
    const int row = List().SelectedRow();
    if (row < 0)
        return;
    m_restrictions.locations.erase(m_restrictions.locations.begin() + row);
    List().RemoveRow(row);
    // The next press takes that row, and is to show it beforehand.
    List().Select(std::min(row, List().Count() - 1));
    SetUserLevel();
}

} // namespace modules
