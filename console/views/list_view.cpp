#include "console/views/list_view.h"

#include "console/frame/main_frame.h"
#include "console/resources/resource.h"
#include "platform/base/strings.h"

#include <mbstring.h>

namespace console {
namespace {

constexpr int kNameColumn = 0;
constexpr int kTypeColumn = 1;
constexpr int kColumnCharacters = 32;

/// Full names are long, and have few places at which to break.
constexpr SIZE kIconSpacing{148, 72};

constexpr std::pair<UINT, DWORD> kModes[] = {
    {ID_LARGE_ICONS, LVS_ICON},
    {ID_SMALL_ICONS, LVS_SMALLICON},
    {ID_LIST, LVS_LIST},
    {ID_DETAILS, LVS_REPORT},
};

int CompareTexts(const std::string& left, const std::string& right)
{
    return _mbsicmp(reinterpret_cast<const unsigned char*>(left.c_str()),
                    reinterpret_cast<const unsigned char*>(right.c_str()));
}

/// The control keeps no texts of its own, and asks for those of the rows that it shows.
void DescribeRow(NMLVDISPINFOA& request)
{
    LVITEMA& cell = request.item;
    const auto& item = *reinterpret_cast<const CDirvaleItem*>(cell.lParam);
    if (cell.mask & LVIF_IMAGE)
        cell.iImage = item.GetImage();
    if (cell.mask & LVIF_TEXT)
        base::CopyText(std::span(cell.pszText, cell.cchTextMax),
                       cell.iSubItem == kNameColumn ? item.GetDisplayName() : item.GetTypeDescription());
}

bool IsContainer(const CDirvaleItem& item)
{
    return dynamic_cast<const CContainerItem*>(&item);
}

bool HasAttributes(const CDirvaleItem& item)
{
    return item.IsObject() && item.Type() != kNicknameType;
}

} // namespace

CZelListView::CZelListView(CMainFrame& frame, CEnumDocument& document) : ItemPane(*this, frame, document)
{
    AddCommands();
    AddDisplayCommands();

    for (const UINT press : {WM_LBUTTONDBLCLK, WM_RBUTTONDOWN})
        OnMessage(press, [this](const appfw::Message& message) { m_clickPoint = message.Point(); });
    OnOwnNotify<NMLVDISPINFOA>(LVN_GETDISPINFOA, DescribeRow);
    OnOwnNotify(NM_RCLICK, &CZelListView::ShowMenuOfClick);
    OnOwnNotify(NM_DBLCLK, [this] {
        if (HitTest(m_clickPoint) >= 0 && !m_model.Reads().IsBusy())
            Activate();
    });
    OnOwnNotify<NMLISTVIEW>(LVN_COLUMNCLICK, [this](const NMLISTVIEW& notice) { ToggleSort(notice.iSubItem); });
    OnOwnNotify<NMLISTVIEW>(LVN_ITEMCHANGED, [this](const NMLISTVIEW& notice) {
        if (notice.uNewState & LVIS_FOCUSED)
            OnRowFocused(notice.iItem);
    });
    // Spares a notice for each of thousands of rows.
    OnOwnNotify(LVN_DELETEALLITEMS, [] { return TRUE; });
    OnMessage(WM_SETFOCUS, [this] {
        if (const CDirvaleItem* focused = ItemAt(FocusedRow()))
            Address(*focused);
    });
}

bool CZelListView::Create(HWND parent)
{
    if (!CreateView(parent, IDC_LIST_PANE, m_model, LVS_REPORT | LVS_SINGLESEL | LVS_SHOWSELALWAYS))
        return false;
    SetImages(m_model.Images().Small(), LVSIL_SMALL);
    SetImages(m_model.Images().Large(), LVSIL_NORMAL);
    SelectWholeRows();
    Send(LVM_SETICONSPACING, 0, MAKELPARAM(kIconSpacing.cx, kIconSpacing.cy));
    AddColumn(IDS_NAME_COLUMN, kColumnCharacters);
    AddColumn(IDS_TYPE_COLUMN, kColumnCharacters);
    return true;
}

void CZelListView::AddCommands()
{
    OnItemCommand(
        ID_EXPLORE, [this](CDirvaleItem& item) { Explore(item); }, IsContainer);
    OnItemCommand(ID_ATTRIBUTES, &CDirvaleItem::ShowAttributes, HasAttributes);
    OnItemCommand(ID_MANAGE_MAIL, &CDirvaleItem::ManageMail, HasAttributes);
    OnItemCommand(ID_MANAGE_LDAP, &CDirvaleItem::ManageLdap, [](const CDirvaleItem& item) {
        return item.Type() == kServiceType && item.Category() == kLdapCategory;
    });
    OnItemCommand(
        ID_DELETE, [this](CDirvaleItem& item) { item.Delete([this, &item] { m_model.Remove(item); }); },
        [](const CDirvaleItem& item) { return item.Type() != kOrganizationType; });
    // The Refresh command does nothing while a read is under way, which would leave the old name in the list.
    OnItemCommand(
        ID_MOVE,
        [this](CDirvaleItem& item) { static_cast<CGroupItem&>(item).MoveGroup([this] { m_model.Refresh(); }); },
        IsOfType<kGroupType>);
    OnItemCommand(
        ID_RENAME, [this](CDirvaleItem& item) { item.Rename([this] { m_model.Refresh(); }); },
        [](const CDirvaleItem& item) { return HasProperties(item) && item.Type() != kGroupType; });

    OnCommand(ID_ENTER, &CZelListView::Activate);
    OnCommands(ID_SHIFT_F10, ID_MENU_KEY, &CZelListView::ShowMenuOfFocus);
}

/// These are the frame's, so that they also work while the tree has the focus.
void CZelListView::AddDisplayCommands()
{
    for (const auto& [command, mode] : kModes) {
        m_frame.OnCommand(command, [this, mode] { SetMode(mode); });
        m_frame.OnUpdate(command, [this, mode](appfw::CommandState& state) {
            state.checked = Mode() == mode;
            state.radio = true;
        });
    }
    const auto showsIcons = [this] { return ShowsIcons(); };
    m_frame.OnCommand(
        ID_ARRANGE_BY_NAME, [this] { ToggleSort(kNameColumn); }, showsIcons);
    m_frame.OnCommand(
        ID_ARRANGE_BY_TYPE, [this] { ToggleSort(kTypeColumn); }, showsIcons);
    m_frame.OnCommand(
        ID_LINE_UP_ICONS, [this] { LineUpIcons(); }, showsIcons);
}

CDirvaleItem* CZelListView::CommandItem() const
{
    return ItemAt(SelectedRow());
}

void CZelListView::OnViewUpdate(int code, const appfw::CObject* hint)
{
    const auto* concerned = dynamic_cast<const CUpdateViewHint*>(hint);
    if (!concerned)
        return;
    const CDirvaleItem* const item = concerned->item;
    const bool isShown = item && item == m_model.CurrentContainer();
    switch (static_cast<Hint>(code)) {
    case Hint::ChildrenRead:
    case Hint::PatternAdded:
        if (isShown)
            AddNewChildren();
        break;
    case Hint::ChildrenCurrent:
        if (isShown)
            AddNewChildren();
        // Directory assistance delivered them one type after the other.
        if (isShown && m_model.CurrentContainer()->ReadsThroughDvda())
            SortBy(kNameColumn, true);
        break;
    case Hint::Stopped:
        return m_selectedName.clear();
    case Hint::ShowContainer:
        if (item)
            Empty();
        else if (const CDirvaleItem* selected = CommandItem())
            m_selectedName = selected->GetName();
        break;
    case Hint::PatternSearchEnded:
        if (isShown)
            SortBy(kNameColumn, true);
        break;
    case Hint::Deleted:
        if (const int row = FindData(reinterpret_cast<LPARAM>(item)); row >= 0 && RemoveRow(row))
            OnRowRemoved();
        break;
    case Hint::PatternEdited:
        return Invalidate();
    default:
        break;
    }
}

void CZelListView::Empty()
{
    Clear();
    // The counts would be wrong now, but a failure that is shown in their place is still worth reading.
    if (m_frame.Status().PaneText(appfw::StatusBar::kMessagePane) == m_counts)
        m_frame.Status().SetPaneText(appfw::StatusBar::kMessagePane, "");
    m_frame.ShowDescription("");
}

void CZelListView::AddNewChildren()
{
    const CDirvaleItemList& children = m_model.CurrentContainer()->GetChildList();
    const size_t shown = Count();
    Send(WM_SETREDRAW, FALSE);
    Send(LVM_SETITEMCOUNT, children.size());
    for (size_t row = shown; row < children.size(); ++row) {
        const LVITEMA item{.mask = LVIF_TEXT | LVIF_IMAGE | LVIF_PARAM,
                           .iItem = static_cast<int>(row),
                           .pszText = LPSTR_TEXTCALLBACKA,
                           .iImage = I_IMAGECALLBACK,
                           .lParam = reinterpret_cast<LPARAM>(children[row].get())};
        Send(LVM_INSERTITEMA, 0, &item);
    }
    Send(WM_SETREDRAW, TRUE);
    if (ShowsIcons())
        LineUpIcons();

    ShowCounts();
    if (shown < children.size())
        m_frame.ShowDescription(children.back()->Description());
    RestoreSelection();
}

void CZelListView::RestoreSelection()
{
    const std::string name = std::exchange(m_selectedName, {});
    for (const auto& child : m_model.CurrentContainer()->GetChildList()) {
        if (!name.empty() && child->GetName() == name)
            return Select(FindData(reinterpret_cast<LPARAM>(child.get())));
    }
}

void CZelListView::OnRowFocused(int row)
{
    CDirvaleItem* const item = ItemAt(row);
    if (!item)
        return;
    item->ResolveCategory([this, item](bool changed) {
        const int row = changed ? FindData(reinterpret_cast<LPARAM>(item)) : -1;
        if (row < 0)
            return;
        Send(LVM_REDRAWITEMS, row, row);
        if (row == FocusedRow() && m_frame.ActiveView() == this)
            Address(*item);
    });
    // A refresh selects a row while the tree has the focus, and the commands.
    if (m_frame.ActiveView() == this)
        Address(*item);
    ShowCounts();
    m_frame.ShowDescription(m_model.Source().Settings().showDescription ? item->Description() : "");
}

void CZelListView::OnRowRemoved()
{
    if (SelectedRow() >= 0)
        return OnRowFocused(SelectedRow());
    Address(*m_model.CurrentContainer());
    ShowCounts();
    m_frame.ShowDescription("");
}

void CZelListView::ShowCounts()
{
    m_counts = Count() == 0 ? appfw::LoadText(IDS_NO_ITEMS)
                            : appfw::FormatText(IDS_POSITION, std::max(FocusedRow(), 0) + 1, Count());
    m_frame.Status().SetPaneText(appfw::StatusBar::kMessagePane, m_counts);
}

void CZelListView::SortBy(int column, bool ascending)
{
    Sort([column, ascending](LPARAM leftData, LPARAM rightData) {
        const auto& left = *reinterpret_cast<const CDirvaleItem*>(ascending ? leftData : rightData);
        const auto& right = *reinterpret_cast<const CDirvaleItem*>(ascending ? rightData : leftData);
        return column == kNameColumn ? CompareTexts(left.GetName(), right.GetName())
                                     : CompareTexts(left.GetTypeDescription(), right.GetTypeDescription());
    });
    if (ShowsIcons())
        LineUpIcons();
    if (SelectedRow() >= 0)
        EnsureVisible(SelectedRow());
    ShowCounts();
}

void CZelListView::ToggleSort(int column)
{
    if (m_model.Reads().IsBusy())
        return;
    const appfw::WaitCursor waiting;
    m_ascending = !m_ascending;
    SortBy(column, m_ascending);
}

void CZelListView::Activate()
{
    // As a command, it runs when the control is done with the click.
    if (const CDirvaleItem* item = CommandItem())
        m_frame.Post(WM_COMMAND, IsContainer(*item) ? ID_EXPLORE : ID_PROPERTIES);
}

void CZelListView::Explore(CDirvaleItem& container)
{
    m_model.UpdateViews(this, Hint::Explore, &container);
}

void CZelListView::ShowMenuOfClick()
{
    const CDirvaleItem* const clicked = ItemAt(HitTest(m_clickPoint));
    ShowContextMenu(clicked ? clicked->GetContextMenuId() : IDR_BACKGROUND_MENU, ToScreen(m_clickPoint));
}

void CZelListView::ShowMenuOfFocus()
{
    if (const auto label = SelectedRow() >= 0 ? RowRect(SelectedRow()) : std::nullopt)
        ShowContextMenu(CommandItem()->GetContextMenuId(), ToScreen(appfw::Centre(*label)));
    else
        ShowContextMenu(IDR_BACKGROUND_MENU, appfw::Centre(ScreenRect()));
}

} // namespace console
