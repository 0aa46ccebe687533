// Adds and removes the search patterns of a root.
#pragma once

#include "console/items/pattern_items.h"
#include "console/resources/resource.h"
#include "platform/appfw/dialog.h"

namespace console {

/// It changes nothing itself: after Done, remove what it says and then add what it says.
class CSearchPatternsDlg : public appfw::CDialog {
public:
    /// The root must have been read.
    CSearchPatternsDlg(const CRootItem& root, HIMAGELIST largeImages);

    const std::vector<std::string>& Removed() const { return m_lstRemoved; }
    const std::vector<std::string>& Added() const { return m_lstAdded; }

private:
    void OnInitDialog() override;
    void OnOK() override;

    appfw::CComboBox Patterns() const { return Item<appfw::CComboBox>(IDC_PATTERNS); }
    void EnableButtonsFor(const std::string& text);
    /// False, after a message, when the text is no pattern.
    bool Add();
    void Remove();

    const CRootItem& m_root;
    base::IconHandle m_picture;
    std::vector<std::string> m_lstRemoved;
    std::vector<std::string> m_lstAdded;
};

} // namespace console
