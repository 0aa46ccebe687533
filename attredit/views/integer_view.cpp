#include "attredit/views/integer_view.h"

#include "attredit/dialogs/help_ids.h"
#include "attredit/resources/resource.h"
#include "platform/appfw/mdi_child.h"

namespace attredit {
namespace {

constexpr UINT kRefuseEntry = WM_APP;
/// Room for the scroll bar.
constexpr int kColumnMargin = 20;

} // namespace

CAttrIntegerView::CAttrIntegerView() : CFormView(IDD_INTEGER_VIEW)
{
    OnClick(IDC_ADD_INTEGER, &CAttrIntegerView::Add);
    OnClick(IDC_REMOVE_INTEGER, &CAttrIntegerView::Remove);
    OnClick(IDC_EDIT_INTEGER, &CAttrIntegerView::Edit);
    OnNotify(IDC_INTEGERS, LVN_ITEMCHANGED, &CAttrIntegerView::UpdateButtons);
    OnNotify<NMLVDISPINFOA>(IDC_INTEGERS, LVN_GETDISPINFOA, &CAttrIntegerView::DescribeRow);
    // Else a typed character would select the first row.
    for (const UINT search : {LVN_ODFINDITEMA, LVN_ODFINDITEMW})
        OnNotify(IDC_INTEGERS, search, [] { return -1; });
    OnNotify<NMLVDISPINFOA>(IDC_INTEGERS, LVN_ENDLABELEDITA, &CAttrIntegerView::EndLabelEdit);
    OnNotify(IDC_INTEGERS, NM_SETFOCUS, [this] { Post(kRefuseEntry); });
    OnMessage(kRefuseEntry, &CAttrIntegerView::RefuseEntry);
    OnMessage(WM_SIZE, &CAttrIntegerView::StretchList);
}

const DWORD* CAttrIntegerView::GetHelpIds() const
{
    return kHelpIds<IDC_INTEGERS, IDC_ADD_INTEGER, IDC_REMOVE_INTEGER, IDC_EDIT_INTEGER>.data();
}

appfw::CListCtrl CAttrIntegerView::List() const
{
    return Item<appfw::CListCtrl>(IDC_INTEGERS);
}

appfw::CEdit CAttrIntegerView::LabelEditor() const
{
    return appfw::CEdit(reinterpret_cast<HWND>(List().Send(LVM_GETEDITCONTROL)));
}

void CAttrIntegerView::StretchList() const
{
    RECT bounds = List().Bounds();
    bounds.bottom = ClientRect().bottom - bounds.left;
    List().SetBounds(bounds);
}

void CAttrIntegerView::OnInitialUpdate()
{
    List().AddColumn("");
    List().SelectWholeRows();
    // The first column takes its alignment only once it exists.
    const LVCOLUMNA column{
        .mask = LVCF_FMT | LVCF_WIDTH, .fmt = LVCFMT_RIGHT, .cx = appfw::Width(List().ClientRect()) - kColumnMargin};
    List().Send(LVM_SETCOLUMNA, 0, &column);
    OnViewUpdate(0, nullptr);
}

void CAttrIntegerView::OnViewUpdate(int, const appfw::CObject*)
{
    Integers values = Attribute().GetValues();
    // A refused entry was meant for the value that was there.
    if (m_refusedRow && std::ranges::mismatch(values, m_values).in1 - values.begin() <= *m_refusedRow)
        m_refusedRow.reset();
    m_values = std::move(values);
    EnableItems({IDC_INTEGERS, IDC_ADD_INTEGER}, Attribute().IsLoaded());
    ShowValues(std::max(List().SelectedRow(), 0));
    if (HoldsFocus())
        Item(m_values.empty() ? IDC_ADD_INTEGER : IDC_INTEGERS).Focus();
}

void CAttrIntegerView::ShowValues(int selectedRow) const
{
    List().Send(LVM_SETITEMCOUNT, m_values.size(), LVSICF_NOSCROLL);
    List().Select(std::min<int>(selectedRow, m_values.size() - 1));
    List().Invalidate();
    UpdateButtons();
}

void CAttrIntegerView::UpdateButtons() const
{
    EnableItems({IDC_REMOVE_INTEGER, IDC_EDIT_INTEGER}, List().SelectedRow() >= 0);
}

void CAttrIntegerView::DescribeRow(NMLVDISPINFOA& row) const
{
    const LVITEMA& item = row.item;
    if ((item.mask & LVIF_TEXT) && item.iItem < std::ssize(m_values))
        base::CopyText({item.pszText, static_cast<size_t>(item.cchTextMax)}, std::to_string(m_values[item.iItem]));
}

void CAttrIntegerView::Add()
{
    if (!CommitEdits())
        return;
    m_values.push_back(0);
    Attribute().SetValues(m_values, *this);
    ShowValues(m_values.size() - 1);
    Edit();
}

void CAttrIntegerView::Remove()
{
    const int row = List().SelectedRow();
    if (row < 0)
        return;
    List().Focus();
    m_refusedRow.reset();
    m_values.erase(m_values.begin() + row);
    Attribute().SetValues(m_values, *this);
    ShowValues(row);
}

void CAttrIntegerView::Edit() const
{
    const int row = List().SelectedRow();
    if (row < 0)
        return;
    List().Focus();
    List().Send(LVM_EDITLABELA, row);
}

void CAttrIntegerView::EndLabelEdit(const NMLVDISPINFOA& edit)
{
    const LVITEMA& item = edit.item;
    if (!item.pszText || item.iItem < 0 || item.iItem >= std::ssize(m_values))
        return;
    if (const auto value = ParseIntegerEntry(item.pszText)) {
        m_values[item.iItem] = *value;
        Attribute().SetValues(m_values, *this);
        List().Invalidate();
    } else {
        // The list cannot begin an edit while it is ending one.
        m_refusedRow = item.iItem;
        Post(kRefuseEntry);
    }
}

void CAttrIntegerView::RefuseEntry()
{
    // While the user is in another window, what is typed there must not end up in this one.
    if (!m_refusedRow || !HoldsFocus())
        return;
    List().Select(*std::exchange(m_refusedRow, std::nullopt));
    appfw::ShowMessage(IDS_NOT_AN_INTEGER);
    Edit();
}

bool CAttrIntegerView::CommitEdits()
{
    // The edit ends, and counts, when it loses the focus.
    if (LabelEditor().Handle())
        List().Focus();
    if (!m_refusedRow)
        return true;
    appfw::MdiChild::Around(*this)->ShowView(*this);
    Post(kRefuseEntry);
    return false;
}

bool CAttrIntegerView::PreTranslateMessage(MSG& message)
{
    // Save is to be available from the first digit on.
    if (Document() && LabelEditor().IsModified())
        Document()->SetModified();
    return CFormView::PreTranslateMessage(message);
}

} // namespace attredit
