#include "modules/dvda/pages/schedule_page.h"

#include "modules/dvda/resource.h"
#include "modules/framework/store_change.h"

#include <ranges>

namespace dvda {
namespace {

constexpr uint32_t kHoursPerDay = 24;
/// The value of a request that counts by being there.
constexpr char kRequested[] = " ";

/// In the order of RebuildHours.
constexpr UINT kHourEdits[] = {IDC_DAILY,     IDC_SUNDAY,   IDC_MONDAY, IDC_TUESDAY,
                               IDC_WEDNESDAY, IDC_THURSDAY, IDC_FRIDAY, IDC_SATURDAY};
constexpr std::initializer_list<UINT> kQuietEdits{IDC_REBUILD_QUIET_START, IDC_REBUILD_QUIET_END, IDC_ENUM_QUIET_START,
                                                  IDC_ENUM_QUIET_END};

/// The kinds of rebuild that the service looks for when it starts. At most one should be set.
constexpr std::pair<UINT, Setting> kStartupRebuilds[] = {{IDC_FROM_CHANGES, Setting::RebuildFromChanges},
                                                         {IDC_FROM_REGENERATED, Setting::RebuildFromRegenerated},
                                                         {IDC_DELETE_DISPLAY, Setting::RebuildAndDeleteDisplay}};

std::string HourText(uint32_t hour)
{
    return hour == kNoRebuild ? "" : std::to_string(hour);
}

bool UserAgrees(const appfw::Text& question)
{
    return appfw::ShowMessage(question, MB_YESNO | MB_DEFBUTTON2) == IDYES;
}

} // namespace

CDvdaSchedulePage::CDvdaSchedulePage(CZelDVDADoc& document) : CDvdaPage(IDD_SCHEDULE, document)
{
    for (const UINT edit : kHourEdits)
        ModifiedBy({edit});
    ModifiedBy(kQuietEdits);
    OnChange(IDC_DAILY, &CDvdaSchedulePage::CopyDailyHour);
    OnClick(IDC_REBUILD_NOW, &CDvdaSchedulePage::RebuildNow);
    OnClick(IDC_HALT_REBUILD, [this] { LeaveRequest(Setting::HaltRebuild); });
    OnClick(IDC_RESTART_ENUMERATION, [this] { LeaveRequest(Setting::RestartEnumeration); });
}

void CDvdaSchedulePage::DoDataExchange(appfw::DataExchange& data)
{
    if (!m_wasRead)
        return;
    data.Number(IDC_ENUM_QUIET_END, m_periods.enumeration.end, 0, kHoursPerDay);
    data.Number(IDC_ENUM_QUIET_START, m_periods.enumeration.start, 0, kHoursPerDay);
    data.Number(IDC_REBUILD_QUIET_END, m_periods.rebuild.end, 0, kHoursPerDay);
    data.Number(IDC_REBUILD_QUIET_START, m_periods.rebuild.start, 0, kHoursPerDay);
    for (size_t day = 0; day < m_hours.size(); ++day)
        ExchangeHour(data, day);
}

void CDvdaSchedulePage::ExchangeHour(appfw::DataExchange& data, size_t day)
{
    if (!data.Reading())
        SetItemText(kHourEdits[day], HourText(m_hours[day]));
    else if (GetItemText(kHourEdits[day]).empty())
        m_hours[day] = kNoRebuild;
    else
        data.Number(kHourEdits[day], m_hours[day], 0, kHoursPerDay - 1);
}

void CDvdaSchedulePage::Load()
{
    m_wasRead = WasRead(m_document.ConfigStatus()) && WasRead(m_document.ReadQuietPeriods(m_periods));
    m_savedPeriods = m_periods;
    m_hours = m_document.Config().rebuildHours;
    WriteControls();
    SetChecked(IDC_ADMINISTRATIVE);
    EnableControls();
}

void CDvdaSchedulePage::EnableControls() const
{
    for (const UINT edit : kHourEdits)
        EnableItem(edit, MayChange());
    EnableItems({IDC_FROM_CHANGES, IDC_FROM_REGENERATED, IDC_DELETE_DISPLAY, IDC_ADMINISTRATIVE, IDC_REBUILD_NOW},
                MayChange());

    const int32_t serverRevision = m_document.GetServerRevision();
    const bool takesRequests = MayChange() && serverRevision >= revision::kHaltAndRestart;
    EnableItem(IDC_HALT_REBUILD, takesRequests);
    EnableItem(IDC_RESTART_ENUMERATION, takesRequests && !m_document.Config().satellite);
    EnableItems(kQuietEdits, MayChange() && serverRevision >= revision::kQuietPeriods);
}

bool CDvdaSchedulePage::OnKillActive()
{
    if (!MayChange())
        return true;
    if (!ReadControls())
        return false;
    const bool rebuilds = std::ranges::count(m_hours, kNoRebuild) < std::ssize(m_hours);
    if (!rebuilds)
        appfw::ShowMessage(IDS_NO_REBUILD_DAY);
    return rebuilds;
}

bool CDvdaSchedulePage::Store()
{
    if (!modules::StoreChange(m_savedPeriods, m_periods,
                              [this] { return WasStored(m_document.WriteQuietPeriods(m_periods)); }))
        return false;
    m_document.Config().rebuildHours = m_hours;
    return CommitConfiguration();
}

void CDvdaSchedulePage::CopyDailyHour()
{
    if (!ReadControls())
        return;
    // The daily edit itself is left alone, since the user is typing in it.
    for (const UINT edit : kHourEdits | std::views::drop(1))
        SetItemText(edit, HourText(m_hours.front()));
}

void CDvdaSchedulePage::LeaveRequest(Setting request)
{
    if (WasSet(m_document.VerifyName()))
        WasSet(m_document.DvdaSetStringAttr(kRequested, request));
}

void CDvdaSchedulePage::RebuildNow()
{
    for (const auto& [radio, request] : kStartupRebuilds) {
        if (IsChecked(radio))
            return RebuildAtNextStart(request);
    }
    if (!UserAgrees(appfw::SubstituteText(IDS_CONFIRM_REBUILD, m_document.GetServiceName())))
        return;
    const appfw::WaitCursor wait;
    if (const Status status = m_document.RebuildNow())
        appfw::ShowMessage(m_document.GetErrorString(status));
}

void CDvdaSchedulePage::RebuildAtNextStart(Setting request)
{
    if (!WasSet(m_document.VerifyName()))
        return;
    auto others =
        kStartupRebuilds | std::views::values | std::views::filter([request](Setting each) { return each != request; });
    if (std::ranges::any_of(others, [this](Setting other) { return m_document.DvdaAttrExists(other) == VEV_OK; }) &&
        UserAgrees(IDS_CONFIRM_CLEARING)) {
        for (const Setting other : others)
            WasDeleted(m_document.DvdaAttrDel(other));
    }
    if (WasSet(m_document.DvdaSetStringAttr(appfw::LoadText(IDS_BUILD), request)))
        m_document.AskRestartService();
}

} // namespace dvda
