// Lets the user pick a directory name in the browse library's dialog.
#pragma once

#include "console/browse/dv_browse.h"

#include <string>

namespace modules {

/// What BrowseSingle answers when it shows no dialog.
constexpr int kBrowserUnavailable = IDABORT;

class CDirvaleBrowser {
public:
    /// See browse::CategoryWord, and the button flags beside it.
    explicit CDirvaleBrowser(uint32_t categories = browse::kAllCategories, uint32_t flags = 0)
        : m_categories(categories), m_flags(flags)
    {
    }

    void Enable(bool enabled) { m_enabled = enabled; }
    /// A title that is too long is ignored.
    void SetTitle(std::string_view title);

    /// Runs the dialog. IDOK when the user confirmed.
    int BrowseSingle();
    /// Empty unless the user confirmed a name.
    const std::string& SelectedName() const { return m_selectedName; }
    /// The library's own answer to the last call.
    VEV_STATUS ResultCode() const { return m_resultCode; }

private:
    uint32_t m_categories;
    uint32_t m_flags;
    bool m_enabled = true;
    std::string m_title;
    std::string m_selectedName;
    VEV_STATUS m_resultCode = VEV_OK;
};

} // namespace modules
