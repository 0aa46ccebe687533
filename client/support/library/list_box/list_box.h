// The window class DVDALISTBOX, whose messages orvex/dvda_dialogs.h describes.
#pragma once

#include "client/support/library/list_box/name_cache.h"
#include "client/support/library/list_box/source.h"
#include "orvex/dvda_dialogs.h"

namespace support {

void RegisterListBox();

/// The 16-bit message with which a list box asks its parent for a brush.
constexpr UINT kControlColorMessage = 0x0019;

class ListBox {
public:
    explicit ListBox(HWND window);

    /// Nothing leaves the message to the default procedure.
    std::optional<LRESULT> OnMessage(UINT message, WPARAM wParam, LPARAM lParam);
    void OnOutOfMemory();

private:
    // list_box.cpp: loading and the caret
    void Notify(int code) const;
    int Mode() const;
    bool MayFetch() const;
    const Entry* CaretEntry() const { return m_cache.Find(m_caret); }
    std::optional<Page> Fetch(const PageRequest& request);
    void SwitchMode(int mode);
    void Reload();
    void ShowLoaded(std::optional<int> caret);
    void MoveCaret(int index);
    void MoveToPosition(int position);
    void SeekPrefix(std::string prefix);
    void ForgetPrefix();
    void PlaceCaret(int index);
    void ReportFailure();

    // owner_messages.cpp
    std::optional<LRESULT> OnOwnerMessage(UINT message, WPARAM wParam, void* data);
    std::optional<LRESULT> OnQueryMessage(UINT message, void* data);
    std::optional<LRESULT> OnChosenMessage(UINT message, WPARAM wParam, char* text);
    LRESULT SetPrefix(std::string_view prefix);
    bool IsMultiple() const;
    void ToggleChosen(const std::string& name);
    bool IsChosen(const std::string& name) const;
    void ChosenChanged() const;

    // input.cpp
    std::optional<LRESULT> OnInput(UINT message, WPARAM wParam, LPARAM lParam);
    void OnKey(UINT key);
    void OnScroll(UINT request, int position);
    void OnButtonDown(POINT point);
    void OnDragTimer();
    void EndDrag();
    std::optional<int> IndexAt(POINT point) const;

    // painting.cpp
    RECT Client() const;
    int WholeRows() const;
    void Measure();
    void Paint(HDC dc) const;
    void PaintRow(HDC dc, int index, const RECT& row) const;
    void Refresh() const;

    HWND m_window;
    HFONT m_font = nullptr;
    int m_rowHeight = 1;
    /// The last of them may be cut off.
    int m_rows = 0;
    bool m_hasFocus = false;
    /// Where the mouse was last, while its button is held.
    std::optional<POINT> m_drag;

    Scope m_scope;
    bool m_active = false;
    /// Null in the empty mode.
    std::unique_ptr<Source> m_source;
    VEV_STATUS m_status = VEV_OK;
    bool m_hasUnreportedFailure = false;
    unsigned m_requestSerial = 0;

    NameCache m_cache;
    int m_caret = 0;
    int m_top = 0;
    std::string m_prefix;
    /// The latest first.
    std::deque<std::string> m_chosen;
};

constexpr size_t kLongestPrefix = VEV_DVDA_PATTERN_SIZE - 1;
/// The scroll bar's range ends one short of the positions'.
constexpr int kLastScrollPosition = 99;

} // namespace support
