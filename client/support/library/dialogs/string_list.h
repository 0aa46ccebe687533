// The lines of a standard list box or combo box, which differ only in their message numbers.
#pragma once

#include <windows.h>

#include <optional>
#include <string>
#include <vector>

namespace support {

class StringList {
public:
    static StringList OfListBox(HWND control);
    static StringList OfComboBox(HWND control);

    int Count() const;
    std::string Line(int index) const;
    std::vector<std::string> Lines() const;
    /// The line that equals the text in any case.
    std::optional<int> Find(const std::string& text) const;
    std::optional<int> Selection() const;

    void Select(int index) const;
    /// Never sorts. -1 appends.
    int Insert(const std::string& text, int index = -1) const;
    void Delete(int index) const;
    /// Replaces all lines and selects the first.
    void Fill(const std::vector<std::string>& lines) const;

private:
    StringList(HWND control, bool isCombo) : m_control(control), m_isCombo(isCombo) {}
    LRESULT Send(UINT toListBox, UINT toComboBox, WPARAM wParam = 0, const void* data = nullptr) const;

    HWND m_control;
    bool m_isCombo;
};

} // namespace support
