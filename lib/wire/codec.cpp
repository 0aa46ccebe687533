/*
 * Writes and reads the basic wire values, on which the field types are built. A failed read
 * empties the rest, so later reads fail too.
 */
#include "lib/wire/codec.h"

#include <algorithm>

namespace wire {

void Writer::PutNumber(uint32_t value, size_t width)
{
    // Highest byte first: 0x0102 in width 2 gives 01 02.
    while (width-- > 0)
        m_bytes.push_back(static_cast<uint8_t>(value >> (8 * width)));
}

void Writer::PutBytes(const void* bytes, size_t size)
{
    const auto* first = static_cast<const uint8_t*>(bytes);
    m_bytes.insert(m_bytes.end(), first, first + size);
}

void Writer::PutText(std::string_view text, size_t limit)
{
    // The limit includes a terminator and must be at least 1.
    text = text.substr(0, std::min<size_t>(limit - 1, UINT16_MAX));
    PutNumber(text.size(), 2);
    PutBytes(text.data(), text.size());
    // The width is 1 or 0, so "abc" becomes 00 03 61 62 63 00 and "ab" gets no pad.
    PutNumber(0, text.size() % 2);
}

uint32_t Reader::TakeNumber(size_t width)
{
    uint32_t value = 0;
    // After a failure there are no bytes, which leaves zero.
    for (const uint8_t byte : TakeBytes(width))
        value = value << 8 | byte;
    return value;
}

ByteView Reader::TakeBytes(size_t size)
{
    if (size > m_rest.size()) {
        Fail();
        return {};
    }
    const ByteView taken = m_rest.first(size);
    m_rest = m_rest.subspan(size);
    return taken;
}

std::string_view Reader::TakeText()
{
    const ByteView text = TakeBytes(TakeNumber(2));
    TakeBytes(text.size() % 2);
    // A missing pad byte also fails the text.
    if (!m_ok)
        return "";
    return {reinterpret_cast<const char*>(text.data()), text.size()};
}

void Reader::Fail()
{
    m_ok = false;
    m_rest = {};
}

} // namespace wire
