#include "platform/appfw/tree_control.h"

namespace appfw {
namespace {

constexpr int kLabelSize = 1024;

} // namespace

HTREEITEM CTreeCtrl::Related(HTREEITEM node, UINT relation) const
{
    return reinterpret_cast<HTREEITEM>(Send(TVM_GETNEXTITEM, relation, node));
}

HTREEITEM CTreeCtrl::Insert(HTREEITEM parent, const TreeNode& node, HTREEITEM after) const
{
    TVINSERTSTRUCTA insertion{.hParent = parent ? parent : TVI_ROOT, .hInsertAfter = after};
    insertion.item = {.mask = TVIF_TEXT | TVIF_PARAM | TVIF_IMAGE | TVIF_SELECTEDIMAGE,
                      .pszText = const_cast<char*>(node.text.c_str()),
                      .iImage = node.image,
                      .iSelectedImage = node.image,
                      .cChildren = 1,
                      .lParam = node.data};
    if (node.expandable)
        insertion.item.mask |= TVIF_CHILDREN;
    return reinterpret_cast<HTREEITEM>(Send(TVM_INSERTITEMA, 0, &insertion));
}

void CTreeCtrl::RemoveChildren(HTREEITEM parent) const
{
    for (const HTREEITEM child : Children(parent))
        Remove(child);
}

void CTreeCtrl::Unload(HTREEITEM node) const
{
    RemoveChildren(node);
    const TVITEMA item{.mask = TVIF_STATE | TVIF_CHILDREN,
                       .hItem = node,
                       .stateMask = TVIS_EXPANDED | TVIS_EXPANDEDONCE,
                       .cChildren = 1};
    Send(TVM_SETITEMA, 0, &item);
}

std::string CTreeCtrl::NodeText(HTREEITEM node) const
{
    char text[kLabelSize] = {};
    TVITEMA item{.mask = TVIF_TEXT, .hItem = node, .pszText = text, .cchTextMax = kLabelSize};
    return node && Send(TVM_GETITEMA, 0, &item) ? item.pszText : "";
}

void CTreeCtrl::SetNodeText(HTREEITEM node, const std::string& text) const
{
    const TVITEMA item{.mask = TVIF_TEXT, .hItem = node, .pszText = const_cast<char*>(text.c_str())};
    Send(TVM_SETITEMA, 0, &item);
}

void CTreeCtrl::SetNodeImage(HTREEITEM node, int image) const
{
    const TVITEMA item{
        .mask = TVIF_IMAGE | TVIF_SELECTEDIMAGE, .hItem = node, .iImage = image, .iSelectedImage = image};
    Send(TVM_SETITEMA, 0, &item);
}

void CTreeCtrl::SetExpandable(HTREEITEM node, bool expandable) const
{
    const TVITEMA item{.mask = TVIF_CHILDREN, .hItem = node, .cChildren = expandable};
    Send(TVM_SETITEMA, 0, &item);
}

LPARAM CTreeCtrl::Data(HTREEITEM node) const
{
    TVITEMA item{.mask = TVIF_PARAM, .hItem = node};
    return node && Send(TVM_GETITEMA, 0, &item) ? item.lParam : 0;
}

std::vector<HTREEITEM> CTreeCtrl::Children(HTREEITEM parent) const
{
    std::vector<HTREEITEM> children;
    for (HTREEITEM child = FirstChild(parent); child; child = NextSibling(child))
        children.push_back(child);
    return children;
}

bool CTreeCtrl::IsExpanded(HTREEITEM node) const
{
    return node && (Send(TVM_GETITEMSTATE, reinterpret_cast<WPARAM>(node), TVIS_EXPANDED) & TVIS_EXPANDED);
}

HTREEITEM CTreeCtrl::HitTest(POINT point) const
{
    TVHITTESTINFO hit{.pt = point};
    Send(TVM_HITTEST, 0, &hit);
    return hit.flags & TVHT_ONITEM ? hit.hItem : nullptr;
}

std::optional<RECT> CTreeCtrl::LabelRect(HTREEITEM node) const
{
    // The message takes the node in the memory in which it returns the rectangle.
    RECT rect{.left = reinterpret_cast<LONG>(node)};
    return node && Send(TVM_GETITEMRECT, TRUE, &rect) ? std::optional(rect) : std::nullopt;
}

} // namespace appfw
