// A dialog with the tree of the collections and attributes that the view file defines for a category. What lies under
// a node is read whenever the node is expanded.
#pragma once

#include "console/browse/attributes/attribute_access.h"
#include "console/browse/browse_settings.h"
#include "platform/appfw/dialog.h"
#include "platform/appfw/tree_control.h"

#include <map>

namespace browse {

class CAttributeTreeDlg : public appfw::CDialog {
public:
    /// The result when the view file is of no use.
    static constexpr int kNoViewFile = 3;

protected:
    struct Look {
        UINT templateId;
        UINT treeId;
        UINT caption;
    };

    CAttributeTreeDlg(const Look& look, const CBrowseSettings& settings, const Category& category,
                      std::string rootLabel);

    /// The label of the one node under an attribute; nothing keeps the attribute from expanding.
    virtual std::optional<std::string> LeafText(VEV_ATTR_ID attribute) = 0;

    appfw::CTreeCtrl Tree() const { return Item<appfw::CTreeCtrl>(m_look.treeId); }
    bool Holds(HTREEITEM item) const { return m_nodes.contains(item); }
    /// The attribute under which a node lies; nothing unless the node is a leaf.
    std::optional<VEV_ATTR_ID> AttributeOfLeaf(HTREEITEM item) const;

    const Category& m_category;

private:
    struct CAttrTreeNode {
        enum class Type {
            Root,
            Collection,
            Attribute,
            Leaf,
        };

        Type type;
        uint32_t collectionKey = 0;
        VEV_ATTR_ID attribute{};
    };
    using Type = CAttrTreeNode::Type;

    void OnInitDialog() override;
    bool ShowCollections(HTREEITEM root);
    HTREEITEM Insert(HTREEITEM parent, std::string_view label, const CAttrTreeNode& node);
    bool OnExpanding(const NMTREEVIEWA& notice);
    void Fill(HTREEITEM item, const CAttrTreeNode& node);
    void ShowAttributes(HTREEITEM collection, uint32_t key);
    void ShowHistory() const;

    Look m_look;
    std::string m_avdPath;
    std::string m_rootLabel;
    AttributeViewFile m_viewFile;
    std::map<HTREEITEM, CAttrTreeNode> m_nodes;
};

} // namespace browse
