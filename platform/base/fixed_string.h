#pragma once

#include "platform/base/strings.h"

namespace base {

/// A text of at most N - 1 characters that lives in place: no allocation, and the layout of char[N].
/// Longer texts are cut.
template <size_t N>
class FixedString {
public:
    static constexpr size_t kSize = N;

    FixedString() = default;
    FixedString(std::string_view text) { CopyText(m_text, text); }
    FixedString(const char* text) : FixedString(OrEmpty(text)) {}
    FixedString(const std::string& text) : FixedString(std::string_view(text)) {}

    char* data() { return m_text; }
    const char* c_str() const { return m_text; }
    size_t size() const { return View().size(); }
    bool empty() const { return m_text[0] == '\0'; }

    std::span<char, N> Buffer() { return m_text; }
    std::string_view View() const { return TextIn(m_text); }
    operator std::string_view() const { return View(); }

    bool operator==(std::string_view other) const { return View() == other; }

private:
    char m_text[N] = {};
};

} // namespace base
