#include "modules/objects/security/login_times_page.h"

namespace modules {

using dirvale::kSaturday;
using dirvale::kSunday;

namespace {

/// Three empty ranges also stand for none. A single one closes the day.
bool IsStored(std::string_view ranges)
{
    return !ranges.empty() && ranges != "00:00-00:00,00:00-00:00,00:00-00:00";
}

} // namespace

CLoginTimesPage::CLoginTimesPage(const Ids& ids, SecuritySubject& subject)
    : CSecurityPage(ids.dialog, ids.choice, subject), m_ids(ids), m_grid(*this, ids.firstGridLabel)
{
    EditedBy({ids.askToLogOut, ids.forceToLogOut});
    OnClick(ids.clear, [this] {
        m_grid.EnableNotify(false);
        m_grid.ClearAll();
        m_grid.EnableNotify(true);
        NoteGridChange();
    });
    OnMessage(kLoginTimesChanged, [this] {
        NoteGridChange();
        return TRUE;
    });
}

void CLoginTimesPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Radio({m_ids.askToLogOut, m_ids.forceToLogOut}, m_times.forceTermination);
}

void CLoginTimesPage::OnInitDialog()
{
    m_grid.CreateAt(Item(m_ids.gridPlace));
    CSecurityPage::OnInitDialog();
    if (!IsAdministrator())
        DisablePage();
}

void CLoginTimesPage::Load(const SecuritySettings& settings)
{
    m_times = settings.times;
    WriteControls();
    LoadTimes();
}

void CLoginTimesPage::LoadTimes()
{
    m_grid.EnableNotify(false);
    m_grid.ClearAll();
    for (int day = kSunday; const std::string& ranges : m_times.days)
        m_grid.SetDayText(day++, ranges);
    if (!m_grid.AnySet()) {
        const std::string usual = IsStored(m_times.everyDay) ? m_times.everyDay : kWholeDay;
        for (int day = kSunday; const std::string& ranges : m_times.days)
            m_grid.SetDayText(day++, IsStored(ranges) ? ranges : usual);
    }
    m_grid.EnableNotify(true);
    m_gridChanged = false;
}

void CLoginTimesPage::NoteGridChange()
{
    m_gridChanged = true;
    SetUserLevel();
}

bool CLoginTimesPage::ValidateTimes() const
{
    if (!m_grid.AnySet()) {
        appfw::ShowMessage(m_ids.noRanges, MB_ICONEXCLAMATION);
        m_grid.Focus();
        return false;
    }
    for (int day = kSunday; day <= kSaturday; ++day) {
        if (m_grid.CountRanges(day) > kMostRangesPerDay) {
            appfw::ShowMessage(m_ids.tooManyRanges);
            m_grid.Focus();
            return false;
        }
    }
    return true;
}

bool CLoginTimesPage::Collect(SecuritySettings& settings)
{
    if (m_gridChanged) {
        if (!ValidateTimes())
            return false;
        for (int day = kSunday; std::string & ranges : m_times.days) {
            // A text that closes the day stays, though an empty one would do.
            if (const std::string shown = m_grid.GetDayText(day++); !shown.empty() || QuartersOf(ranges).any())
                ranges = shown;
        }
    }
    settings.times = m_times;
    return true;
}

} // namespace modules
