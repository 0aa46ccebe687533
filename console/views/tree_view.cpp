/*
 * Keeps the nodes of the tree in step with the containers of the model, reading a container's
 * children when it is opened or shown. A new selection runs through ShowContainer, which tells the
 * other views and then starts a read; the result comes back as a hint to OnViewUpdate, and
 * OnChildrenRead inserts the nodes. A refresh takes two steps: BeginRefresh notes the labels down
 * to the selected node, and Rebuild empties the branch and walks back along them, one read per
 * level. Throughout, selection and current container must leave a branch before its containers are
 * destroyed.
 */
#include "console/views/tree_view.h"

#include "console/frame/main_frame.h"
#include "console/resources/resource.h"

#include <algorithm>

namespace console {
namespace {

// In pixels, added to the row height that the control chose itself.
constexpr int kRowSpacing = 2;

} // namespace

CZelTreeView::CZelTreeView(CMainFrame& frame, CEnumDocument& document) : ItemPane(*this, frame, document)
{
    AddCommands();
    OnOwnNotify<NMTREEVIEWA>(TVN_ITEMEXPANDINGA, &CZelTreeView::OnExpanding);
    OnOwnNotify<NMTREEVIEWA>(TVN_SELCHANGEDA, [this](const NMTREEVIEWA& notice) {
        // Selections that the code makes through SelectSilently are passed over, as its callers
        // decide themselves what to show.
        if (CContainerItem* selected = ContainerAt(notice.itemNew.hItem); selected && !m_ignoringSelection)
            ShowContainer(*selected);
    });
    OnMessage(WM_SETFOCUS, [this] {
        if (const CContainerItem* selected = ContainerAt(Selection()))
            Address(*selected);
    });
    // The control moves the selection from node to node while it is taken apart.
    OnMessage(WM_DESTROY, [this] { m_ignoringSelection = true; });
}

bool CZelTreeView::Create(HWND parent)
{
    return CreateView(parent, IDC_TREE_PANE, m_model,
                      TVS_HASLINES | TVS_HASBUTTONS | TVS_LINESATROOT | TVS_EDITLABELS | TVS_SHOWSELALWAYS |
                          TVS_DISABLEDRAGDROP);
}

void CZelTreeView::OnInitialUpdate()
{
    SetImages(m_model.Images().Small());
    Send(TVM_SETITEMHEIGHT, Send(TVM_GETITEMHEIGHT) + kRowSpacing);
    // Both roots need their nodes before the selection below, whose notice shows the directory
    // root and starts the first read.
    InsertNode(m_model.ServersRoot());
    InsertNode(m_model.DirectoryRoot());
    SortChildren(nullptr);
    Select(m_model.DirectoryRoot().TreeItem());
}

void CZelTreeView::OnViewUpdate(int code, const appfw::CObject* hint)
{
    const auto* concerned = dynamic_cast<const CUpdateViewHint*>(hint);
    if (!concerned)
        return;
    // Null if the hint names no item or one that is no container, so the cases that can meet this
    // test for it.
    auto* const container = dynamic_cast<CContainerItem*>(concerned->item);
    switch (static_cast<Hint>(code)) {
    case Hint::TypesChanged:
    case Hint::CategoriesChanged:
        return ShowContainer(*container);
    case Hint::ChildrenRead:
        return OnChildrenRead(*container);
    case Hint::ReadFailed:
    case Hint::Stopped:
        // A hint without a container concerns the refresh as well. Passing false shows the
        // container reached without reading it again, so a failed read is not repeated at once.
        if (m_restoring && (!container || container == m_restoring))
            EndRestore(*m_restoring, false);
        break;
    case Hint::Explore:
        EnsureVisible(container->TreeItem());
        return Select(container->TreeItem());
    case Hint::ShowContainer:
        // Without a container the hint announces a refresh, while the old nodes are still there to
        // take the path from. With one, the tree is rebuilt along that path.
        return container ? Rebuild() : BeginRefresh();
    case Hint::Deleted:
        if (container)
            RemoveNode(*container);
        break;
    case Hint::PatternEdited:
        return SetNodeText(container->TreeItem(), container->GetDisplayName());
    default:
        break;
    }
}

// Links both ways: the node carries the container's address, and the container keeps the node's
// handle. The parent must have its node already, or the child would land at the top level.
void CZelTreeView::InsertNode(CContainerItem& container)
{
    const HTREEITEM parent = container.Parent() ? container.Parent()->TreeItem() : nullptr;
    container.SetTreeItem(Insert(parent, {.text = container.GetDisplayName(),
                                          .data = reinterpret_cast<LPARAM>(&container),
                                          .image = container.GetImage(),
                                          .expandable = container.IsBranch()}));
}

// Returns how many nodes were added. Children that have a node are skipped, so it can be called
// again after a single addition.
int CZelTreeView::InsertChildNodes(CContainerItem& parent)
{
    int inserted = 0;
    for (const auto& item : parent.GetChildList()) {
        if (auto& child = static_cast<CContainerItem&>(*item); !child.TreeItem()) {
            InsertNode(child);
            ++inserted;
        }
    }
    SortChildren(parent.TreeItem());
    return inserted;
}

void CZelTreeView::OnChildrenRead(CContainerItem& container)
{
    if (!container.IsBranch())
        return;
    const int inserted = InsertChildNodes(container);
    // Both numbers must be one: a single new child among three existing ones gives inserted == 1
    // but a size of 4, and is not followed. A refresh follows its own path instead.
    const bool hasOnlyChild = inserted == 1 && container.GetChildList().size() == 1 && !m_restoring;
    const bool expands = container.IsExpandPending() || hasOnlyChild;
    container.SetExpandPending(false);
    if (expands)
        Expand(container.TreeItem());

    if (&container == m_restoring)
        return RestorePathBelow(&container);
    if (!hasOnlyChild)
        return;
    // Where there is no choice, the user is spared the click, unless they have meanwhile gone elsewhere.
    const CContainerItem* const current = m_model.CurrentContainer();
    // A branch is opened in turn, so a chain of only children unfolds down to the first real
    // choice. Another child is selected only if the selection has not moved since the expansion,
    // or the current container encloses this one.
    if (auto& child = static_cast<CContainerItem&>(*container.GetChildList().front()); child.IsBranch())
        Open(child);
    else if (Selection() == m_selectedAtExpansion || (current && container.IsWithin(*current)))
        Select(child.TreeItem());
}

void CZelTreeView::RemoveNode(CContainerItem& container)
{
    CancelLabelEdit();
    m_rightClicked = nullptr;
    const CContainerItem* const current = m_model.CurrentContainer();
    // A refresh that waits within the branch cannot go on, so it ends at the parent. Otherwise the
    // parent is shown if the current container is about to go.
    if (m_restoring && m_restoring->IsWithin(container)) {
        EndRestore(*container.Parent(), true);
    } else if (current && current->IsWithin(container)) {
        SelectSilently(*container.Parent());
        ShowContainer(*container.Parent());
    }
    const HTREEITEM node = container.TreeItem();
    // The handle is cleared because InsertChildNodes takes a container with a handle for one that
    // is in the tree.
    container.SetTreeItem(nullptr);
    Remove(node);
}

/// Neither the selection nor the list may be within what goes.
void CZelTreeView::DiscardChildren(CContainerItem& container)
{
    ForgetRightClick();
    // Noted before the collapse below, so that OnChildrenRead expands the node again once the new
    // children are there.
    container.SetExpandPending(IsExpanded(container.TreeItem()));
    // Besides removing the nodes, this makes the control report the next expansion.
    Send(TVM_EXPAND, TVE_COLLAPSE | TVE_COLLAPSERESET, container.TreeItem());
    RemoveChildren(container.TreeItem());
    SetExpandable(container.TreeItem(), true);
    // Last, because the nodes removed above point to these children.
    container.DiscardChildren();
}

// Children that are there are handled at once. For a read under way the pending flag is enough,
// since OnChildrenRead looks at it when the read is done.
void CZelTreeView::Open(CContainerItem& container)
{
    container.SetExpandPending(true);
    if (container.IsRead())
        OnChildrenRead(container);
    else if (!container.IsReading())
        m_model.Enumerate(container);
}

void CZelTreeView::OnExpanding(const NMTREEVIEWA& notice)
{
    CContainerItem* const container = ContainerAt(notice.itemNew.hItem);
    // The mask drops additional flags: TVE_COLLAPSE | TVE_COLLAPSERESET is 0x8001, and 0x8001 & 3
    // leaves 1, which is TVE_COLLAPSE.
    if ((notice.action & TVE_TOGGLE) == TVE_COLLAPSE) {
        // The control would take its selection out of the branch without a notice.
        if (const CContainerItem* selected = ContainerAt(Selection()); selected && selected->IsWithin(*container))
            Select(container->TreeItem());
        return;
    }
    if (!container || !container->IsBranch() || container->IsRead())
        return;
    // OnChildrenRead compares this with the selection of that moment to see whether the user has
    // gone elsewhere.
    m_selectedAtExpansion = Selection();
    // A read that somebody waits for goes on: stopping it would leave an empty list, or a refresh half done.
    Open(*container);
}

void CZelTreeView::SelectSilently(CContainerItem& container)
{
    // The control sends TVN_SELCHANGED before Select returns, so the flag need only be set around
    // the call.
    m_ignoringSelection = true;
    Select(container.TreeItem());
    m_ignoringSelection = false;
}

void CZelTreeView::MakeCurrent(CContainerItem& container)
{
    // The user has chosen for themselves.
    if (m_restoring)
        std::exchange(m_restoring, nullptr)->StopEnumeration();
    // The list no longer waits for the container that is left, so its read is stopped. Showing the
    // same container again does not interrupt it.
    if (CContainerItem* left = m_model.CurrentContainer(); left && left != &container)
        left->StopEnumeration();
    m_rightClicked = nullptr;
    Address(container);
    m_model.SetCurrentContainer(&container);
    m_model.UpdateViews(this, Hint::ShowContainer, &container);
}

void CZelTreeView::ShowContainer(CContainerItem& container)
{
    // The other views learn of the container before its read starts, so they are ready for the
    // children.
    MakeCurrent(container);
    m_model.Enumerate(container);
}

void CZelTreeView::BeginRefresh()
{
    CancelLabelEdit();
    // Stopping comes before the path is taken, because a Stopped hint can end an earlier refresh
    // and move the selection.
    m_model.StopAllEnumerations();
    m_path.clear();
    // Walks upwards and puts each label in front: with C selected below B below A, the path
    // becomes A, B, C.
    for (HTREEITEM node = Selection(); node; node = ParentOf(node))
        m_path.push_front(NodeText(node));
}

void CZelTreeView::Rebuild()
{
    CContainerItem* root = ContainerAt(Selection());
    while (root && root->Parent())
        root = root->Parent();
    if (!root)
        root = &m_model.DirectoryRoot();

    // Selection, current container and list all let go of the branch first, since DiscardChildren
    // destroys what they may refer to.
    SelectSilently(*root);
    m_model.SetCurrentContainer(nullptr);
    m_model.UpdateViews(this, Hint::ShowContainer, root);
    DiscardChildren(*root);
    RestorePathBelow(nullptr);
}

// Takes one step along the path. For A, B, C it finds A at the top level and opens it;
// OnChildrenRead then calls this for A, which finds B, and so on until C empties the path. If B is
// gone, the refresh ends at A.
void CZelTreeView::RestorePathBelow(CContainerItem* parent)
{
    const std::vector<HTREEITEM> nodes = Children(parent ? parent->TreeItem() : nullptr);
    const auto next = std::ranges::find_if(
        nodes, [this](HTREEITEM node) { return !m_path.empty() && NodeText(node) == m_path.front(); });
    if (next == nodes.end())
        return EndRestore(parent ? *parent : m_model.DirectoryRoot(), true);

    m_path.pop_front();
    CContainerItem& found = *ContainerAt(*next);
    if (m_path.empty())
        return EndRestore(found, true);
    // Set before Open, which calls OnChildrenRead directly if the children are already there.
    m_restoring = &found;
    Open(found);
}

void CZelTreeView::EndRestore(CContainerItem& reached, bool read)
{
    // Cleared first, or MakeCurrent would take the refresh for one that the user interrupted and
    // stop its read.
    m_restoring = nullptr;
    SelectSilently(reached);
    EnsureVisible(reached.TreeItem());
    if (read)
        ShowContainer(reached);
    else
        MakeCurrent(reached);
}

} // namespace console
