// The dialog that shows the values of one object's attributes.
#pragma once

#include "console/browse/attributes/attribute_tree.h"

namespace browse {

class CViewAttributesDlg : public CAttributeTreeDlg {
public:
    CViewAttributesDlg(const CBrowseSettings& settings, const Category& category, const std::string& name);

private:
    std::optional<std::string> LeafText(VEV_ATTR_ID attribute) override;

    DirectoryObject m_object;
};

} // namespace browse
