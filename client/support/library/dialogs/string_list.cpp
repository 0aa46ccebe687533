/*
 * Wraps a window handle and a flag for the kind of control. The methods name both message numbers,
 * and Send picks one by the flag. The lines live in the control alone, so copies of a StringList
 * see the same ones.
 */
#include "client/support/library/dialogs/string_list.h"

#include <algorithm>

namespace support {
namespace {

std::optional<int> IndexOrNothing(LRESULT answer)
{
    // The controls answer with negative numbers for errors and for no match or selection.
    return answer < 0 ? std::nullopt : std::optional<int>(answer);
}

} // namespace

StringList StringList::OfListBox(HWND control)
{
    return {control, false};
}

StringList StringList::OfComboBox(HWND control)
{
    return {control, true};
}

int StringList::Count() const
{
    return Send(LB_GETCOUNT, CB_GETCOUNT);
}

std::string StringList::Line(int index) const
{
    // A bad index answers -1, which becomes an empty line. The reported length can exceed the real
    // one, so the text is then cut to the count that was copied.
    std::string line(std::max<LRESULT>(Send(LB_GETTEXTLEN, CB_GETLBTEXTLEN, index), 0), '\0');
    line.resize(std::max<LRESULT>(Send(LB_GETTEXT, CB_GETLBTEXT, index, line.data()), 0));
    return line;
}

std::vector<std::string> StringList::Lines() const
{
    std::vector<std::string> lines;
    for (int index = 0, count = Count(); index < count; ++index)
        lines.push_back(Line(index));
    return lines;
}

std::optional<int> StringList::Find(const std::string& text) const
{
    // Starting from -1 searches the whole list.
    return IndexOrNothing(Send(LB_FINDSTRINGEXACT, CB_FINDSTRINGEXACT, -1, text.c_str()));
}

std::optional<int> StringList::Selection() const
{
    return IndexOrNothing(Send(LB_GETCURSEL, CB_GETCURSEL));
}

void StringList::Select(int index) const
{
    Send(LB_SETCURSEL, CB_SETCURSEL, index);
}

int StringList::Insert(const std::string& text, int index) const
{
    return Send(LB_INSERTSTRING, CB_INSERTSTRING, index, text.c_str());
}

void StringList::Delete(int index) const
{
    Send(LB_DELETESTRING, CB_DELETESTRING, index);
}

void StringList::Fill(const std::vector<std::string>& lines) const
{
    Send(LB_RESETCONTENT, CB_RESETCONTENT);
    for (const std::string& line : lines)
        Insert(line);
    // Without lines this selects nothing.
    Select(0);
}

LRESULT StringList::Send(UINT toListBox, UINT toComboBox, WPARAM wParam, const void* data) const
{
    return SendMessageA(m_control, m_isCombo ? toComboBox : toListBox, wParam, reinterpret_cast<LPARAM>(data));
}

} // namespace support
