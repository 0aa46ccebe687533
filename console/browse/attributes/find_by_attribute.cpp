#include "console/browse/attributes/find_by_attribute.h"

#include "platform/base/strings.h"

namespace browse {
namespace {

// Posted with an attribute's node, because the tree is still busy with that node when it sends its notices.
constexpr UINT kEditPattern = WM_APP;
constexpr UINT kDropPattern = WM_APP + 1;

HTREEITEM NodeIn(const appfw::Message& message)
{
    return reinterpret_cast<HTREEITEM>(message.lParam);
}

} // namespace

CFindByAttributeDlg::CFindByAttributeDlg(const CBrowseSettings& settings, const Category& category,
                                         SearchFilter& filter)
    : CAttributeTreeDlg({IDD_FIND_BY_ATTRIBUTE, IDC_PATTERN_TREE, IDS_FIND_BY_ATTRIBUTE}, settings, category,
                        appfw::LoadText(category.text)),
      m_filter(filter), m_draft(filter)
{
    OnNotify<NMTREEVIEWA>(IDC_PATTERN_TREE, TVN_ITEMEXPANDEDA, [this](const NMTREEVIEWA& notice) {
        if (notice.action == TVE_EXPAND && AttributeOfLeaf(Tree().FirstChild(notice.itemNew.hItem)))
            Post(kEditPattern, 0, reinterpret_cast<LPARAM>(notice.itemNew.hItem));
    });
    OnNotify<NMTVDISPINFOA>(IDC_PATTERN_TREE, TVN_BEGINLABELEDITA, [this](const NMTVDISPINFOA& notice) {
        m_editedAttribute = AttributeOfLeaf(notice.item.hItem);
        return !m_editedAttribute;
    });
    OnNotify<NMTVDISPINFOA>(IDC_PATTERN_TREE, TVN_ENDLABELEDITA, &CFindByAttributeDlg::OnEditEnded);
    OnMessage(kEditPattern, [this](const appfw::Message& message) { EditPattern(NodeIn(message)); });
    OnMessage(kDropPattern, [this](const appfw::Message& message) {
        if (Holds(NodeIn(message)))
            Tree().Unload(NodeIn(message));
    });
}

std::optional<std::string> CFindByAttributeDlg::LeafText(VEV_ATTR_ID attribute)
{
    if (m_draft.HasRoomFor(attribute))
        return m_draft.PatternOf(attribute);
    appfw::ShowMessage(appfw::FormatText(IDS_TOO_MANY_CRITERIA, VEV_DVDA_MAX_CRITERIA), MB_OK, IDS_TOO_MANY_CAPTION);
    return std::nullopt;
}

void CFindByAttributeDlg::EditPattern(HTREEITEM attribute)
{
    if (const HTREEITEM entry = Holds(attribute) ? Tree().FirstChild(attribute) : nullptr) {
        Tree().Focus();
        Tree().Select(entry);
        Tree().EditLabel(entry);
    }
}

/// True has the tree show the new text.
bool CFindByAttributeDlg::OnEditEnded(const NMTVDISPINFOA& notice)
{
    // An edit that was cancelled may be reported once more, with its text, when it loses the focus.
    const auto attribute = std::exchange(m_editedAttribute, std::nullopt);
    if (!attribute)
        return false;
    m_editEnded = true;
    const std::string pattern(base::OrEmpty(notice.item.pszText));
    m_draft.AddCriterion(*attribute, pattern);
    if (pattern.empty())
        Post(kDropPattern, 0, reinterpret_cast<LPARAM>(Tree().ParentOf(notice.item.hItem)));
    return !pattern.empty();
}

/// Some versions of the tree keep Enter and Escape from the dialog while a label is edited, and others do not.
bool CFindByAttributeDlg::PreTranslateMessage(MSG& message)
{
    const bool endsEdit = message.message == WM_KEYDOWN && (message.wParam == VK_RETURN || message.wParam == VK_ESCAPE);
    if (endsEdit && Tree().LabelEditor())
        return SpendOnEdit(message.wParam == VK_RETURN);
    return CAttributeTreeDlg::PreTranslateMessage(message);
}

/// The OK or Cancel that ends an edit, or is the first after one, belongs to that edit and leaves the dialog open.
bool CFindByAttributeDlg::SpendOnEdit(bool keepText)
{
    if (Tree().LabelEditor()) {
        Tree().EndEditing(keepText);
        Tree().Focus();
    }
    return std::exchange(m_editEnded, false);
}

void CFindByAttributeDlg::OnOK()
{
    if (SpendOnEdit(true))
        return;
    m_filter = m_draft;
    CAttributeTreeDlg::OnOK();
}

void CFindByAttributeDlg::OnCancel()
{
    if (!SpendOnEdit(false))
        CAttributeTreeDlg::OnCancel();
}

} // namespace browse
