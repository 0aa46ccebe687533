// Reads the fixed-width hexadecimal numbers and the byte strings of which fields are made.
#pragma once

#include "platform/base/strings.h"

namespace mail {

/// Once it meets something else, or the end, the reader has failed for good and yields zeros and empty texts.
class HexReader {
public:
    explicit HexReader(std::string_view text) : m_rest(text) {}

    std::string_view Take(size_t size)
    {
        if (size > m_rest.size())
            return Fail();
        const std::string_view taken = m_rest.substr(0, size);
        m_rest.remove_prefix(size);
        return taken;
    }

    /// Two digits for each byte of T.
    template <typename T>
    T Number()
    {
        const std::optional<uint32_t> number = base::ParseUnsigned(Take(2 * sizeof(T)), 16);
        if (!number)
            Fail();
        return static_cast<T>(number.value_or(0));
    }

    /// A text and its terminator, which is dropped.
    std::string_view TakeText()
    {
        const std::string_view text = Take(m_rest.find('\0'));
        Take(1);
        return text;
    }

    std::string_view TakeRest() { return Take(m_rest.size()); }

    void SkipSign()
    {
        if (m_rest.starts_with('-'))
            m_rest.remove_prefix(1);
    }

    bool Ok() const { return m_ok; }

private:
    std::string_view Fail()
    {
        m_ok = false;
        return m_rest = "";
    }

    std::string_view m_rest;
    bool m_ok = true;
};

} // namespace mail
