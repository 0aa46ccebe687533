#include "platform/appfw/controls.h"

#include <algorithm>

namespace appfw {

struct LineControl::Messages {
    UINT count;
    UINT add;
    UINT insert;
    UINT remove;
    UINT clear;
    UINT textLength;
    UINT text;
    UINT getData;
    UINT setData;
    UINT find;
    UINT getSelection;
    UINT setSelection;
};

namespace {

constexpr LineControl::Messages kListBoxMessages{LB_GETCOUNT,     LB_ADDSTRING,       LB_INSERTSTRING, LB_DELETESTRING,
                                                 LB_RESETCONTENT, LB_GETTEXTLEN,      LB_GETTEXT,      LB_GETITEMDATA,
                                                 LB_SETITEMDATA,  LB_FINDSTRINGEXACT, LB_GETCURSEL,    LB_SETCURSEL};
constexpr LineControl::Messages kComboBoxMessages{CB_GETCOUNT,     CB_ADDSTRING,       CB_INSERTSTRING, CB_DELETESTRING,
                                                  CB_RESETCONTENT, CB_GETLBTEXTLEN,    CB_GETLBTEXT,    CB_GETITEMDATA,
                                                  CB_SETITEMDATA,  CB_FINDSTRINGEXACT, CB_GETCURSEL,    CB_SETCURSEL};

} // namespace

std::pair<int, int> CEdit::Selection() const
{
    DWORD start = 0;
    DWORD end = 0;
    Send(EM_GETSEL, reinterpret_cast<WPARAM>(&start), &end);
    return {start, end};
}

void CEdit::Append(const std::string& text) const
{
    const int end = GetWindowTextLengthA(*this);
    Select(end, end);
    ReplaceSelection(text);
}

void FocusMistake(const CWnd& control)
{
    control.Focus();
    if (control.IsOfClass(WC_EDITA))
        CEdit(control.Handle()).SelectAll();
    else if (control.IsOfClass(WC_COMBOBOXA))
        control.Send(CB_SETEDITSEL, 0, MAKELPARAM(0, -1));
}

CMultiLineEdit::CMultiLineEdit()
{
    OnMessage(WM_GETDLGCODE, [this](const Message& message) { return Default(message) & ~DLGC_HASSETSEL; });
}

int LineControl::Count() const
{
    return Send(m_messages.count);
}

int LineControl::WithData(int line, LPARAM data) const
{
    if (line >= 0 && data)
        Send(m_messages.setData, line, data);
    return line;
}

int LineControl::Add(const Text& text, LPARAM data) const
{
    return WithData(Send(m_messages.add, 0, text.c_str()), data);
}

int LineControl::Insert(int line, const Text& text, LPARAM data) const
{
    return WithData(Send(m_messages.insert, line, text.c_str()), data);
}

void LineControl::Remove(int line) const
{
    Send(m_messages.remove, line);
}

void LineControl::Clear() const
{
    Send(m_messages.clear);
}

void LineControl::SetLines(const std::vector<std::string>& lines) const
{
    Clear();
    for (const std::string& line : lines)
        Add(line);
}

std::string LineControl::Line(int line) const
{
    const int length = Send(m_messages.textLength, line);
    if (length <= 0)
        return {};
    std::string text(length, '\0');
    text.resize(std::max<int>(Send(m_messages.text, line, text.data()), 0));
    return text;
}

std::vector<std::string> LineControl::Lines() const
{
    std::vector<std::string> lines;
    for (int line = 0, count = Count(); line < count; ++line)
        lines.push_back(Line(line));
    return lines;
}

LPARAM LineControl::Data(int line) const
{
    return line < 0 ? 0 : Send(m_messages.getData, line);
}

int LineControl::Find(const std::string& text) const
{
    return Send(m_messages.find, -1, text.c_str());
}

int LineControl::FindData(LPARAM data) const
{
    for (int line = 0, count = Count(); line < count; ++line) {
        if (Data(line) == data)
            return line;
    }
    return -1;
}

int LineControl::Selection() const
{
    return Send(m_messages.getSelection);
}

void LineControl::Select(int line) const
{
    Send(m_messages.setSelection, line);
}

bool LineControl::SelectText(const std::string& text) const
{
    const int line = Find(text);
    Select(line);
    return line >= 0;
}

CListBox::CListBox(HWND window) : LineControl(window, kListBoxMessages) {}

std::vector<int> CListBox::SelectedLines() const
{
    std::vector<int> lines;
    for (int line = 0, count = Count(); line < count; ++line) {
        if (IsSelected(line))
            lines.push_back(line);
    }
    return lines;
}

CComboBox::CComboBox(HWND window) : LineControl(window, kComboBoxMessages) {}

} // namespace appfw
