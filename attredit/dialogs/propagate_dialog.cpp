#include "attredit/dialogs/propagate_dialog.h"

#include "attredit/application/attr_edit_app.h"
#include "attredit/dialogs/help_ids.h"
#include "attredit/objects/name_lookup.h"
#include "attredit/resources/resource.h"

#include <ranges>

namespace attredit {
namespace {

constexpr int kNameColumn = 0;
constexpr int kStatusColumn = 1;

} // namespace

CPropagateDlg::CPropagateDlg(dirvale::ClassCode objectType, const std::string& documentTitle)
    : CWorkDialog(IDD_PROPAGATE), m_objectType(objectType)
{
    OnChange(IDC_TARGET_PATTERN, &CPropagateDlg::EnableButtons);
    OnNotify(IDC_TARGETS, LVN_ITEMCHANGED, &CPropagateDlg::EnableButtons);
    OnClick(IDC_BROWSE, &CPropagateDlg::Browse);
    OnClick(IDC_ADD_TARGET, &CPropagateDlg::AddTargets);
    OnClick(IDC_REMOVE_TARGET, &CPropagateDlg::RemoveSelected);
    OnClick(IDC_PROPAGATE, &CPropagateDlg::StartOrCancel);
    OnClick(IDC_DONE, &CPropagateDlg::OnCancel);
    Open();
    if (!documentTitle.empty())
        SetText(appfw::SubstituteText(IDS_PROPAGATE_CAPTION, documentTitle));
}

const DWORD* CPropagateDlg::GetHelpIds() const
{
    return kHelpIds<IDC_TARGET_PATTERN, IDC_BROWSE, IDC_ADD_TARGET, IDC_REMOVE_TARGET, IDC_PROPAGATE_BAR, IDC_PROPAGATE,
                    IDC_TARGETS, IDC_DONE>
        .data();
}

appfw::CListCtrl CPropagateDlg::List() const
{
    return Item<appfw::CListCtrl>(IDC_TARGETS);
}

appfw::CProgressBar CPropagateDlg::Bar() const
{
    return Item<appfw::CProgressBar>(IDC_PROPAGATE_BAR);
}

void CPropagateDlg::OnInitDialog()
{
    const int third = (appfw::Width(List().ClientRect()) - GetSystemMetrics(SM_CXVSCROLL)) / 3;
    List().SelectWholeRows();
    // A status that is cut shows whole under the mouse.
    List().Send(LVM_SETEXTENDEDLISTVIEWSTYLE, LVS_EX_LABELTIP, LVS_EX_LABELTIP);
    List().AddColumn(IDS_NAME_COLUMN);
    List().AddColumn(IDS_STATUS_COLUMN);
    List().SetColumnWidth(kNameColumn, 2 * third);
    List().SetColumnWidth(kStatusColumn, third);
    EnableButtons();
}

void CPropagateDlg::EnableButtons() const
{
    EnableItems({IDC_TARGET_PATTERN, IDC_BROWSE}, !m_running);
    EnableItem(IDC_ADD_TARGET, !m_running && !GetItemText(IDC_TARGET_PATTERN).empty());
    EnableItem(IDC_REMOVE_TARGET, !m_running && List().SelectedRow() >= 0);
    EnableItem(IDC_PROPAGATE, m_running || !m_targets.empty());
}

void CPropagateDlg::Browse() const
{
    if (const auto name = App().BrowseForName())
        SetItemText(IDC_TARGET_PATTERN, *name);
}

void CPropagateDlg::AddTargets()
{
    const appfw::WaitCursor waiting;
    const auto add = [this](const std::string& name) { AddTargetName(name); };
    const auto complain = [](const std::string& reason) { appfw::ShowMessage(reason); };
    // The button is about to be disabled, and the next name is typed here.
    Item(IDC_TARGET_PATTERN).Focus();
    if (FindTargets(GetItemText(IDC_TARGET_PATTERN), m_objectType, add, complain))
        SetItemText(IDC_TARGET_PATTERN, "");
    EnableButtons();
}

void CPropagateDlg::AddTargetName(const std::string& name)
{
    if (m_targets.contains(name))
        return;
    const int row = List().AddRow({name});
    if (row < 0)
        return;
    m_targets.try_emplace(name);
    if (List().SelectedRow() < 0)
        List().Select(row);
}

void CPropagateDlg::RemoveTarget(int row)
{
    m_targets.erase(List().Cell(row));
    List().RemoveRow(row);
}

void CPropagateDlg::RemoveSelected()
{
    const auto rows = List().SelectedRows();
    if (rows.empty())
        return;
    // Else the button, once disabled, would hand the focus to Propagate, and a second Space would press that.
    List().Focus();
    for (const int row : rows | std::views::reverse)
        RemoveTarget(row);
    List().Select(std::min(rows.front(), List().Count() - 1));
    EnableButtons();
}

void CPropagateDlg::StartOrCancel()
{
    m_cancelRequested = std::exchange(m_running, true);
    // The button now cancels, which a second Space does not mean.
    if (!m_cancelRequested)
        List().Focus();
    EndWait();
}

void CPropagateDlg::OnCancel()
{
    m_done = m_cancelRequested = true;
    EndWait();
}

void CPropagateDlg::EndWait()
{
    m_commandGiven = true;
    // When the button's message was sent, the loop is still waiting for a posted one.
    Post(WM_NULL);
}

bool CPropagateDlg::WaitForCommand()
{
    m_commandGiven = m_done;
    if (!PumpUntil(m_commandGiven) || m_done)
        return false;

    for (int row = List().Count(); row-- > 0;) {
        if (m_targets.at(List().Cell(row)).completed)
            RemoveTarget(row);
    }
    m_nextRow = 0;
    Bar().SetRange(0, List().Count());
    SetItemText(IDC_PROPAGATE, IDS_CANCEL_BUTTON);
    EnableButtons();
    return true;
}

std::optional<std::string> CPropagateDlg::NextTargetName()
{
    Bar().SetPosition(m_nextRow);
    if (!PumpMessages() || m_cancelRequested || m_nextRow >= List().Count())
        return std::nullopt;
    return List().Cell(m_nextRow++);
}

void CPropagateDlg::MarkInProgress(const std::string& name, std::optional<unsigned> percent)
{
    SetStatusText(name,
                  percent ? appfw::FormatText(IDS_PERCENT_COMPLETED, *percent) : appfw::LoadText(IDS_IN_PROGRESS));
}

void CPropagateDlg::MarkCompleted(const std::string& name)
{
    m_targets.at(name).completed = true;
    SetStatusText(name, IDS_COMPLETED);
}

void CPropagateDlg::MarkFailed(const std::string& name, const std::string& reason)
{
    SetStatusText(name, reason.empty() ? appfw::LoadText(IDS_UNKNOWN_ERROR) : reason);
}

void CPropagateDlg::SetStatusText(const std::string& name, const appfw::Text& status) const
{
    const int row = List().Find(name);
    List().EnsureVisible(row);
    List().SetCell(row, kStatusColumn, status.str());
    PumpMessages();
}

bool CPropagateDlg::FinishRun()
{
    m_running = false;
    Bar().SetPosition(List().Count());
    SetItemText(IDC_PROPAGATE, IDS_PROPAGATE_BUTTON);
    EnableButtons();
    if (!std::ranges::all_of(m_targets | std::views::values, &CPropagateName::completed))
        return false;
    // A name that was typed, but not added, must not go with the dialog.
    const bool isNameLeft = !GetItemText(IDC_TARGET_PATTERN).empty();
    if (isNameLeft)
        Item(IDC_TARGET_PATTERN).Focus();
    return !isNameLeft;
}

} // namespace attredit
