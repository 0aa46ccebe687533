// Lets the user choose an object, one of its attributes, and the type to open that as.
#pragma once

#include "attredit/objects/attr_items.h"
#include "platform/appfw/dialog.h"
#include "platform/appfw/tree_control.h"

namespace attredit {

struct OpenRequest {
    std::unique_ptr<CAttrObject> object;
    /// The name is only for the title.
    AttributeKey attribute{"", 0, 0};
    /// kNoType leaves it to what is stored.
    ValueType type = kNoType;
};

class COpenAttributeDlg : public appfw::CDialog {
public:
    /// Starts from the request, and fills it in.
    COpenAttributeDlg(std::string objectName, OpenRequest& request);

    const DWORD* GetHelpIds() const override;
    bool PreTranslateMessage(MSG& message) override;

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    void OnOK() override;

    appfw::CTreeCtrl Tree() const;
    appfw::CComboBox OpenAs() const;

    void LeaveName();
    bool ApplyEditedName();
    bool ApplyObjectName(const std::string& name);
    void Browse();
    void Scan();

    void RebuildTree();
    void ExpandCollection(const NMTREEVIEWA& notice);
    const CAttrAttributeItem* SelectedAttribute() const;
    void FollowTree();

    AttributeKey TypedNumbers() const;
    void ShowNumbers(const AttributeKey& key);
    void UpdateFromNumbers();
    void UpdateSizeText(bool selected) const;
    void ShowType(ValueType type) const;

    std::string m_objectName;
    OpenRequest& m_request;
    /// Until it is, the type to open as follows the attribute's own.
    bool m_typeChosen = false;
    bool m_nameEdited = false;
    std::vector<CAttrCollectionItem> m_collections;
    AttributeCache m_cache;
    std::map<HTREEITEM, const CAttrCollectionItem*> m_unexpanded;
    std::map<const CAttrAttributeItem*, HTREEITEM> m_nodes;
};

} // namespace attredit
