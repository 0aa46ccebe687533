// The dialog in which the user types search patterns under attributes.
#pragma once

#include "console/browse/attributes/attribute_tree.h"
#include "console/browse/search_filter.h"

namespace browse {

class CFindByAttributeDlg : public CAttributeTreeDlg {
public:
    /// OK changes the filter's criteria.
    CFindByAttributeDlg(const CBrowseSettings& settings, const Category& category, SearchFilter& filter);

private:
    std::optional<std::string> LeafText(VEV_ATTR_ID attribute) override;
    bool PreTranslateMessage(MSG& message) override;
    void OnOK() override;
    void OnCancel() override;

    void EditPattern(HTREEITEM attribute);
    bool OnEditEnded(const NMTVDISPINFOA& notice);
    bool SpendOnEdit(bool keepText);

    SearchFilter& m_filter;
    SearchFilter m_draft;
    std::optional<VEV_ATTR_ID> m_editedAttribute;
    bool m_editEnded = false;
};

} // namespace browse
