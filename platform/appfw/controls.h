// The standard controls of a dialog. Lines count from 0, and -1 is none.
#pragma once

#include "platform/appfw/window.h"

#include <utility>
#include <vector>

namespace appfw {

class CStatic : public CWnd {
public:
    using CWnd::CWnd;

    void ShowIcon(HICON icon) const { Send(STM_SETICON, reinterpret_cast<WPARAM>(icon)); }
};

class CButton : public CWnd {
public:
    using CWnd::CWnd;

    bool IsChecked() const { return Send(BM_GETCHECK) == BST_CHECKED; }
    void SetChecked(bool checked = true) const { Send(BM_SETCHECK, checked); }
};

class CEdit : public CWnd {
public:
    using CWnd::CWnd;

    void LimitText(size_t maxLength) const { Send(EM_LIMITTEXT, maxLength); }
    void SetReadOnly(bool readOnly = true) const { Send(EM_SETREADONLY, readOnly); }
    /// Whether the user has typed since the text was set.
    bool IsModified() const { return Send(EM_GETMODIFY); }

    /// The first character selected, and the first after the selection.
    std::pair<int, int> Selection() const;
    void Select(int start, int end) const { Send(EM_SETSEL, start, end); }
    void SelectAll() const { Select(0, -1); }
    void ReplaceSelection(const std::string& text) const { Send(EM_REPLACESEL, TRUE, text.c_str()); }
    /// Adds to the end and scrolls there.
    void Append(const std::string& text) const;
};

/// For what the user has to correct: the next key replaces the text that was refused.
void FocusMistake(const CWnd& control);

/// Attach it to a dialog's edit of several lines. Tab selects the whole text of an edit, which suits one line; this one
/// keeps its caret, so that the next key does not replace a page of text.
class CMultiLineEdit : public CEdit {
public:
    CMultiLineEdit();
};

/// What list boxes and combo boxes have in common.
class LineControl : public CWnd {
public:
    struct Messages;

    int Count() const;
    /// Returns the new line, which in a sorted control need not be the last.
    int Add(const Text& text, LPARAM data = 0) const;
    int Insert(int line, const Text& text, LPARAM data = 0) const;
    void Remove(int line) const;
    void Clear() const;
    void SetLines(const std::vector<std::string>& lines) const;

    /// Empty for a line that does not exist.
    std::string Line(int line) const;
    std::vector<std::string> Lines() const;
    LPARAM Data(int line) const;
    /// The line with this whole text, whatever its case.
    int Find(const std::string& text) const;
    int FindData(LPARAM data) const;

    int Selection() const;
    std::string SelectedText() const { return Line(Selection()); }
    void Select(int line) const;
    /// False, with nothing selected, when there is no such line.
    bool SelectText(const std::string& text) const;

protected:
    LineControl(HWND window, const Messages& messages) : CWnd(window), m_messages(messages) {}

private:
    int WithData(int line, LPARAM data) const;

    const Messages& m_messages;
};

class CListBox : public LineControl {
public:
    explicit CListBox(HWND window = nullptr);

    /// These serve a list box with multiple selection.
    bool IsSelected(int line) const { return Send(LB_GETSEL, line) > 0; }
    /// Line -1 is every line.
    void SetSelected(int line, bool selected = true) const { Send(LB_SETSEL, selected, line); }
    std::vector<int> SelectedLines() const;
    int Caret() const { return Send(LB_GETCARETINDEX); }
    void SetCaret(int line) const { Send(LB_SETCARETINDEX, line); }
};

class CComboBox : public LineControl {
public:
    explicit CComboBox(HWND window = nullptr);

    void LimitText(size_t maxLength) const { Send(CB_LIMITTEXT, maxLength); }
};

class CSpinButton : public CWnd {
public:
    using CWnd::CWnd;

    void SetRange(int least, int most) const { Send(UDM_SETRANGE32, least, most); }
    int Position() const { return Send(UDM_GETPOS32); }
    void SetPosition(int position) const { Send(UDM_SETPOS32, 0, position); }
};

class CProgressBar : public CWnd {
public:
    using CWnd::CWnd;

    void SetRange(int least, int most) const { Send(PBM_SETRANGE32, least, most); }
    void SetPosition(int position) const { Send(PBM_SETPOS, position); }
};

} // namespace appfw
