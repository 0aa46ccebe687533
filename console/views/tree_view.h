// The left pane: the two roots, their patterns, and the containers that these find.
#pragma once

#include "console/views/item_pane.h"

#include <deque>

namespace console {

/// Every node stands for a container, and is removed before that is destroyed.
class CZelTreeView : public appfw::CTreeView, private ItemPane {
public:
    CZelTreeView(CMainFrame& frame, CEnumDocument& document);

    bool Create(HWND parent);
    void OnInitialUpdate() override;
    void OnViewUpdate(int code, const appfw::CObject* hint) override;
    /// Before nodes go, since the control would go on editing one of them.
    void CancelLabelEdit() const;

private:
    CContainerItem* ContainerAt(HTREEITEM node) const { return Object<CContainerItem>(node); }
    void InsertNode(CContainerItem& container);
    int InsertChildNodes(CContainerItem& parent);
    void OnChildrenRead(CContainerItem& container);
    void RemoveNode(CContainerItem& container);
    void DiscardChildren(CContainerItem& container);
    void Open(CContainerItem& container);

    void OnExpanding(const NMTREEVIEWA& notice);
    void SelectSilently(CContainerItem& container);
    void MakeCurrent(CContainerItem& container);
    void ShowContainer(CContainerItem& container);

    void BeginRefresh();
    void Rebuild();
    void RestorePathBelow(CContainerItem* parent);
    void EndRestore(CContainerItem& reached, bool read);

    // In tree_commands.cpp.
    void AddCommands();
    CDirvaleItem* CommandItem() const override;
    void ShowMenuOfClick();
    void ForgetRightClick();
    void ShowMenuOfSelection();
    void Delete(CDirvaleItem& item);
    void RemoveDeleted(CDirvaleItem& item, HTREEITEM selectedBefore);
    bool RefusesEdit(const NMTVDISPINFOA& notice);
    void OnLabelEdited(const NMTVDISPINFOA& notice);
    void RenamePattern(CPatternItem& pattern, const std::string& text);
    void AddPattern(CRootItem& root, const std::string& text);
    void EditSearchPatterns(CRootItem& root);

    POINT m_rightClickPoint{};
    /// The command of a context menu goes to this node, in place of the selected one.
    HTREEITEM m_rightClicked = nullptr;
    bool m_ignoringSelection = false;
    /// When the user last expanded a node, which need not be the selected one.
    HTREEITEM m_selectedAtExpansion = nullptr;

    /// A refresh works its way back to the node that was selected: the labels that are still to be found,
    std::deque<std::string> m_path;
    /// and the container among whose children the first of them is expected. Null when there is no refresh.
    CContainerItem* m_restoring = nullptr;
};

} // namespace console
