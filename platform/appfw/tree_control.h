// The tree view control. A null node is none, or as a parent the top level.
#pragma once

#include "platform/appfw/window.h"

#include <vector>

namespace appfw {

struct TreeNode {
    std::string text;
    LPARAM data = 0;
    int image = 0;
    /// Shows the button before any child is inserted.
    bool expandable = false;
};

class CTreeCtrl : public CWnd {
public:
    using CWnd::CWnd;

    /// The images stay the caller's.
    void SetImages(HIMAGELIST images) const { Send(TVM_SETIMAGELIST, TVSIL_NORMAL, images); }

    HTREEITEM Insert(HTREEITEM parent, const TreeNode& node, HTREEITEM after = TVI_LAST) const;
    bool Remove(HTREEITEM node) const { return node && Send(TVM_DELETEITEM, 0, node); }
    void RemoveChildren(HTREEITEM parent) const;
    void Clear() const { Send(TVM_DELETEITEM, 0, TVI_ROOT); }
    void SortChildren(HTREEITEM parent) const { Send(TVM_SORTCHILDREN, FALSE, parent ? parent : TVI_ROOT); }

    std::string NodeText(HTREEITEM node) const;
    void SetNodeText(HTREEITEM node, const std::string& text) const;
    void SetNodeImage(HTREEITEM node, int image) const;
    void SetExpandable(HTREEITEM node, bool expandable) const;
    /// 0 for no node.
    LPARAM Data(HTREEITEM node) const;
    template <typename T>
    T* Object(HTREEITEM node) const
    {
        return reinterpret_cast<T*>(Data(node));
    }

    HTREEITEM ParentOf(HTREEITEM node) const { return node ? Related(node, TVGN_PARENT) : nullptr; }
    HTREEITEM FirstChild(HTREEITEM parent) const { return Related(parent, parent ? TVGN_CHILD : TVGN_ROOT); }
    HTREEITEM NextSibling(HTREEITEM node) const { return Related(node, TVGN_NEXT); }
    HTREEITEM PreviousSibling(HTREEITEM node) const { return Related(node, TVGN_PREVIOUS); }
    std::vector<HTREEITEM> Children(HTREEITEM parent) const;

    HTREEITEM Selection() const { return Related(nullptr, TVGN_CARET); }
    void Select(HTREEITEM node) const { Send(TVM_SELECTITEM, TVGN_CARET, node); }
    bool IsExpanded(HTREEITEM node) const;
    void Expand(HTREEITEM node) const { Send(TVM_EXPAND, TVE_EXPAND, node); }
    void Collapse(HTREEITEM node) const { Send(TVM_EXPAND, TVE_COLLAPSE, node); }
    /// Collapses it and removes its children, so that the next expansion is announced like the first.
    void Unload(HTREEITEM node) const;
    void EnsureVisible(HTREEITEM node) const { Send(TVM_ENSUREVISIBLE, 0, node); }

    void EditLabel(HTREEITEM node) const { Send(TVM_EDITLABELA, 0, node); }
    void EndEditing(bool keepText) const { Send(TVM_ENDEDITLABELNOW, !keepText); }
    /// Null unless a label is being edited.
    HWND LabelEditor() const { return reinterpret_cast<HWND>(Send(TVM_GETEDITCONTROL)); }

    /// The node at a point in client coordinates.
    HTREEITEM HitTest(POINT point) const;
    std::optional<RECT> LabelRect(HTREEITEM node) const;

private:
    HTREEITEM Related(HTREEITEM node, UINT relation) const;
};

} // namespace appfw
