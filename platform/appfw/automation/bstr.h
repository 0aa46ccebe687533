// Automation strings: their owner, and the buffers through which a member returns a text.
#pragma once

#include "platform/appfw/automation/com_ptr.h"
#include "platform/base/handle.h"

#include <string>
#include <string_view>

namespace appfw {

using Bstr = base::Handle<BSTR, SysFreeString>;

Bstr MakeBstr(std::string_view text);

/// The text up to its first zero, so that a padded buffer can be passed on as it is. Null reads as empty.
std::string TextOf(BSTR text);

/// The server's view of a string that the caller passed by reference. The string's length is its capacity: it is
/// filled in place and never reallocated, because callers use one buffer for many calls.
class TextBuffer {
public:
    explicit TextBuffer(BSTR text) : m_text(text) {}

    size_t Capacity() const { return SysStringLen(m_text); }
    void Clear();
    /// Stores as much as fits and pads it with zeros. False when the text was cut.
    bool Assign(std::string_view text);

private:
    BSTR m_text;
};

/// The caller's side: a string of `capacity` zeros for a member to fill.
class CBstrBuffer {
public:
    explicit CBstrBuffer(int capacity) { Resize(capacity); }

    /// Starts again with zeros. A capacity that is not positive leaves no string at all.
    void Resize(int capacity);
    operator BSTR*() { return &m_text.value; }

    /// The text up to its first zero.
    std::string ToAnsi() const { return TextOf(m_text.value); }
    /// The same, valid until the next call; null when there is no string.
    const char* GetAnsi();
    /// The first `count` bytes, zeros included.
    std::string Bytes(size_t count) const;

private:
    /// Marshalling may replace the string, so the member is given this very pointer.
    struct Slot {
        Slot() = default;
        Slot(const Slot&) = delete;
        Slot& operator=(const Slot&) = delete;
        ~Slot() { SysFreeString(value); }

        BSTR value = nullptr;
    };

    Slot m_text;
    std::string m_narrow;
};

} // namespace appfw
