// The caller's side of a call: its code page and its outputs. An output that is null is passed over.
#pragma once

#include "platform/base/strings.h"

#include <type_traits>

namespace mail {

/// Both convert up to the first zero byte, and only while the process works in Latin-1.
std::string ToService(std::string_view text);
std::string ToCaller(std::string_view text);

/// As the service spells the names of mailboxes.
std::string ToUpperAscii(std::string_view name);

/// `size` bytes of the caller's; none at null.
std::string_view BytesAt(const void* data, size_t size);

template <typename T>
void Give(T* output, const std::type_identity_t<T>& value)
{
    if (output)
        *output = value;
}

void GiveText(char* buffer, size_t size, std::string_view text);
/// The buffer must have room for the longest piece that the procedure allows.
void GivePiece(void* buffer, int16_t* length, std::string_view piece);

} // namespace mail
