#pragma once

#include "orvex/workstation_service.h"

#include <windows.h>

#include <span>
#include <vector>

namespace messages {

/// The list box, with the record behind each line. It can be scrolled sideways exactly as far as its widest text.
class MessageList {
public:
    static constexpr size_t kCapacity = 50;

    bool Create(HWND parent, HFONT font);
    HWND Window() const { return m_window; }

    size_t Count() const { return m_entries.size(); }
    bool HasSelection() const { return Send(LB_GETSELCOUNT) > 0; }
    /// Copies, which stay valid while the list changes.
    std::vector<VEV_NETMSG_BODY> Selection() const;
    void SelectAll() const { Send(LB_SETSEL, TRUE, -1); }
    void ScrollToNewest() const { Send(LB_SETTOPINDEX, Count() - 1); }

    /// Cuts the text's trailing blanks. In a full list the oldest message makes room.
    bool Append(VEV_NETMSG_BODY message);
    void DeleteSelection();
    void Clear();

private:
    struct Entry {
        VEV_NETMSG_BODY message;
        int width;
    };

    LRESULT Send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    int WidthOf(const char* text) const;
    void Delete(size_t index);
    void FitExtent() const;

    HWND m_window = nullptr;
    std::vector<Entry> m_entries;
};

/// Puts the texts on the clipboard, one a line.
bool CopyToClipboard(HWND owner, std::span<const VEV_NETMSG_BODY> messages);

} // namespace messages
