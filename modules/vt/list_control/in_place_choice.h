// A drop-down list that edits one cell of a list view.
#pragma once

#include "platform/appfw/controls.h"

#include <memory>

namespace vt {

/// When it loses the focus it sends the list's parent LVN_ENDLABELEDITA, with the chosen entry's text and data, and
/// then ends. After Escape the text is null.
class CInPlaceChoice : public appfw::CComboBox {
public:
    struct Entry {
        std::string text;
        LPARAM data = 0;
    };

    struct Plan {
        HWND list;
        UINT id;
        int row;
        int column;
        /// In the list, with room for the entries to drop down.
        RECT bounds;
        std::vector<Entry> entries;
        int selection = -1;
    };

    /// The object is deleted with its window. Null when that could not be made.
    static HWND Open(const Plan& plan);

private:
    CInPlaceChoice(int row, int column);

    void Leave(bool escaped);
    LRESULT OnKillFocus(const appfw::Message& message);
    void OnDestroyed() override { const auto self = std::move(m_self); }

    int m_row;
    int m_column;
    bool m_escaped = false;
    bool m_reported = false;
    std::unique_ptr<CInPlaceChoice> m_self;
};

} // namespace vt
