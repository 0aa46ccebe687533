// What the user can do to the nodes of the tree.
#include "console/views/tree_view.h"

#include "console/dialogs/search_patterns_dialog.h"
#include "console/frame/main_frame.h"
#include "console/resources/resource.h"

namespace console {
namespace {

/// Queued behind the command that the user chose from a context menu, if any.
constexpr UINT kMenuClosed = WM_APP;

// The cast gives null for an item of another type, so the answer rests on the real type and not on
// Type().
bool IsPattern(const CDirvaleItem& item)
{
    return dynamic_cast<const CPatternItem*>(&item);
}

// The cast is unchecked, so the item must be a container. Items from CommandItem are, since it
// looks them up with ContainerAt.
HTREEITEM NodeOf(const CDirvaleItem& item)
{
    return static_cast<const CContainerItem&>(item).TreeItem();
}

} // namespace

// Each item command pairs an action with the condition under which it applies. Both work on the
// item that CommandItem returns, so a handler need not ask whether the user came by mouse or by
// keyboard.
void CZelTreeView::AddCommands()
{
    OnItemCommand(
        ID_EXPLORE, [this](CDirvaleItem& item) { m_model.UpdateViews(nullptr, Hint::Explore, &item); },
        [this](const CDirvaleItem& item) { return NodeOf(item) != Selection(); });
    OnItemCommand(ID_ATTRIBUTES, &CDirvaleItem::ShowAttributes, &CDirvaleItem::IsObject);
    // The roots have no parent, which keeps them out of reach of this command.
    OnItemCommand(
        ID_DELETE, [this](CDirvaleItem& item) { Delete(item); },
        [](const CDirvaleItem& item) { return item.Parent() && item.Type() != kOrganizationType; });
    OnItemCommand(
        ID_MOVE, [](CDirvaleItem& item) { static_cast<CGroupItem&>(item).MoveGroup([] {}); }, IsOfType<kGroupType>);
    OnItemCommand(
        ID_RENAME, [this](CDirvaleItem& item) { EditLabel(NodeOf(item)); }, IsPattern);
    OnItemCommand(
        ID_SEARCH_PATTERNS, [this](CDirvaleItem& item) { EditSearchPatterns(static_cast<CRootItem&>(item)); },
        [](const CDirvaleItem& item) { return !item.Parent(); });

    OnCommands(ID_SHIFT_F10, ID_MENU_KEY, &CZelTreeView::ShowMenuOfSelection);
    // Enter is handed on to the label editor as a key press, which finishes the edit.
    OnCommand(ID_ENTER, [this] { CWnd(LabelEditor()).Send(WM_KEYDOWN, VK_RETURN); });
    // NM_RCLICK carries no coordinates, so the point is kept from the button message that precedes
    // it.
    OnMessage(WM_RBUTTONDOWN, [this](const appfw::Message& message) { m_rightClickPoint = message.Point(); });
    OnMessage(kMenuClosed, &CZelTreeView::ForgetRightClick);
    OnOwnNotify(NM_RCLICK, &CZelTreeView::ShowMenuOfClick);
    OnOwnNotify<NMTVDISPINFOA>(TVN_BEGINLABELEDITA, &CZelTreeView::RefusesEdit);
    OnOwnNotify<NMTVDISPINFOA>(TVN_ENDLABELEDITA, &CZelTreeView::OnLabelEdited);
}

CDirvaleItem* CZelTreeView::CommandItem() const
{
    // A right click does not move the selection, so the clicked node takes precedence for as long
    // as it is remembered.
    return ContainerAt(m_rightClicked ? m_rightClicked : Selection());
}

void CZelTreeView::ShowMenuOfClick()
{
    // A click beside the nodes leaves null here, so there is nothing to forget on the early
    // return.
    m_rightClicked = HitTest(m_rightClickPoint);
    CContainerItem* const clicked = ContainerAt(m_rightClicked);
    if (!clicked)
        return;
    m_model.SetContextContainer(clicked);
    ShowContextMenu(clicked->GetContextMenuId(), ToScreen(m_rightClickPoint));
    // Forgetting the node right here would be too early: the chosen command is still in the queue,
    // and CommandItem would send it to the selected node.
    Post(kMenuClosed);
}

void CZelTreeView::ForgetRightClick()
{
    m_rightClicked = nullptr;
    m_model.SetContextContainer(nullptr);
}

// m_rightClicked stays null on this path, so the command goes to the selection. Without a label to
// place the menu on, none is shown.
void CZelTreeView::ShowMenuOfSelection()
{
    if (const auto label = LabelRect(Selection()))
        ShowContextMenu(ContainerAt(Selection())->GetContextMenuId(), ToScreen(appfw::Centre(*label)));
}

void CZelTreeView::Delete(CDirvaleItem& item)
{
    if (const auto* pattern = dynamic_cast<const CPatternItem*>(&item); pattern && pattern->IsFixed())
        MessageBeep(MB_ICONHAND);
    // The selection is noted now, so that RemoveDeleted can tell whether the user has moved on by
    // the time it is called.
    item.Delete([this, &item, selected = Selection()] { RemoveDeleted(item, selected); });
}

// Moves the selection off the node while the node and its siblings still exist, and only then lets
// the model remove the item. For other containers RemoveNode falls back to the parent.
void CZelTreeView::RemoveDeleted(CDirvaleItem& item, HTREEITEM selectedBefore)
{
    const HTREEITEM node = NodeOf(item);
    if (IsPattern(item)) {
        Select(ParentOf(node));
    } else if (item.Type() == kGroupType && Selection() == selectedBefore) {
        // The next sibling is preferred, then the previous one. A group without siblings gives way
        // to the first node at the top level.
        const HTREEITEM sibling = NextSibling(node) ? NextSibling(node) : PreviousSibling(node);
        Select(sibling ? sibling : FirstChild(nullptr));
    }
    m_model.Remove(item);
}

bool CZelTreeView::RefusesEdit(const NMTVDISPINFOA& notice)
{
    // TVN_BEGINLABELEDIT takes a true result as a refusal, so only the labels of patterns can be
    // edited.
    const bool refused = !IsPattern(*ContainerAt(notice.item.hItem));
    if (refused)
        MessageBeep(MB_ICONHAND);
    return refused;
}

void CZelTreeView::CancelLabelEdit() const
{
    // Asked by TVM_ENDEDITLABELNOW, Wine's control takes the text after all when its editor loses the focus.
    CWnd(LabelEditor()).Send(WM_KEYDOWN, VK_ESCAPE);
}

void CZelTreeView::OnLabelEdited(const NMTVDISPINFOA& notice)
{
    // The text is null when the edit was cancelled.
    if (!notice.item.pszText)
        return;
    // The control still needs the node when the message below has been answered.
    const CMainFrame::ResultHold hold(m_frame);
    // The notice's text belongs to the control, so a copy is kept while the handler shows messages
    // and changes nodes.
    const std::string text = notice.item.pszText;
    auto& pattern = static_cast<CPatternItem&>(*ContainerAt(notice.item.hItem));
    auto& root = static_cast<CRootItem&>(*pattern.Parent());
    if (!root.IsValidPattern(text)) {
        appfw::ShowMessage(IDS_INVALID_PATTERN);
        return;
    }

    // A text that some pattern already has changes nothing. A fixed pattern keeps its own text,
    // and the new one is added beside it.
    if (!root.FindPattern(text)) {
        if (pattern.IsFixed())
            AddPattern(root, text);
        else
            RenamePattern(pattern, text);
    }
    root.SavePatterns();
}

// Gives the pattern a new text and reads it again, since its children were found with the old one.
// The node's label follows through Hint::PatternEdited.
void CZelTreeView::RenamePattern(CPatternItem& pattern, const std::string& text)
{
    const CContainerItem* const current = m_model.CurrentContainer();
    const bool isShown = !current || current->IsWithin(pattern);
    if (isShown) {
        // The views must leave the children before DiscardChildren destroys them. Selecting
        // silently matters too: the usual notice would call ShowContainer and start a read with
        // the old text.
        SelectSilently(pattern);
        MakeCurrent(pattern);
    }
    DiscardChildren(pattern);
    pattern.SetName(text);
    m_model.UpdateViews(nullptr, Hint::PatternEdited, &pattern);
    if (isShown)
        Address(pattern);
    m_model.Enumerate(pattern);
}

void CZelTreeView::AddPattern(CRootItem& root, const std::string& text)
{
    root.AddPattern(text);
    // Only children that have no node yet get one, so the existing patterns keep theirs.
    InsertChildNodes(root);
    m_model.UpdateViews(this, Hint::PatternAdded, &root);
}

void CZelTreeView::EditSearchPatterns(CRootItem& root)
{
    // The dialog works on the root's patterns, so a root that has not been read is read first.
    if (!root.IsRead())
        m_model.Enumerate(root);
    CSearchPatternsDlg dialog(root, m_model.Images().Large());
    if (dialog.DoModal(*this) != IDOK)
        return;

    for (const std::string& text : dialog.Removed()) {
        // The pattern is looked up by its text again, and one that is no longer found is passed
        // over.
        if (CPatternItem* pattern = root.FindPattern(text))
            m_model.Remove(*pattern);
    }
    for (const std::string& text : dialog.Added())
        AddPattern(root, text);
    if (!dialog.Added().empty()) {
        root.SavePatterns();
        Expand(root.TreeItem());
    }
}

} // namespace console
