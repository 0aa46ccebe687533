/*
 * Converts between narrow text and automation strings, and fills strings in place. Lengths come
 * from the string itself, so zeros inside it count until TextOf cuts at the first. A null string
 * has length zero and needs no case of its own.
 */
#include "platform/appfw/automation/bstr.h"

#include "platform/base/memory.h"
#include "platform/base/wide_strings.h"

#include <algorithm>

namespace appfw {
namespace {

Bstr Allocate(const wchar_t* characters, size_t count)
{
    Bstr text(SysAllocStringLen(characters, count));
    if (!text)
        throw std::bad_alloc();
    return text;
}

std::wstring_view WholeOf(BSTR text)
{
    return {text, SysStringLen(text)};
}

} // namespace

Bstr MakeBstr(std::string_view text)
{
    std::wstring wide = base::Widen(text);
    // Declared after the wide copy, so it wipes the characters before they are freed.
    const base::WipeOnExit mayBeAPassword(wide.data(), wide.size() * sizeof(wchar_t));
    return Allocate(wide.data(), wide.size());
}

std::string TextOf(BSTR text)
{
    const std::wstring_view whole = WholeOf(text);
    return base::Narrow(whole.substr(0, whole.find(L'\0')));
}

void TextBuffer::Clear()
{
    std::fill_n(m_text, Capacity(), L'\0');
}

bool TextBuffer::Assign(std::string_view text)
{
    const std::wstring wide = base::Widen(text);
    // Clearing first leaves no tail of a longer old text. With capacity 4, "abcdef" is stored as
    // "abcd" and the answer is false.
    Clear();
    return wide.copy(m_text, Capacity()) == wide.size();
}

void CBstrBuffer::Resize(int capacity)
{
    // Allocated before the old string is freed, so a failure leaves the buffer as it was. The new
    // characters are undefined until Clear.
    Bstr text = capacity > 0 ? Allocate(nullptr, capacity) : Bstr();
    TextBuffer(text.Get()).Clear();
    SysFreeString(std::exchange(m_text.value, text.Release()));
}

const char* CBstrBuffer::GetAnsi()
{
    m_narrow = ToAnsi();
    return m_text.value ? m_narrow.c_str() : nullptr;
}

std::string CBstrBuffer::Bytes(size_t count) const
{
    // Cut after narrowing, so `count` is in bytes; a larger count returns what there is.
    return base::Narrow(WholeOf(m_text.value)).substr(0, count);
}

} // namespace appfw
