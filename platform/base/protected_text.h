// A secret in a form that may be stored: encrypted by Windows, and spelled in hexadecimal.
#pragma once

#include <span>
#include <string>
#include <string_view>

namespace base {

/// Who can read the secret back.
enum class Protection {
    User,
    Machine, ///< for a secret that is needed before anybody has logged on
};

/// Empty when Windows refuses.
std::string ProtectText(std::string_view secret, Protection scope = Protection::User);

/// Decodes into the caller's buffer, which the caller wipes. False, with an empty text, when `stored` cannot be decoded
/// or the secret does not fit.
bool RevealText(std::string_view stored, std::span<char> secret);

} // namespace base
