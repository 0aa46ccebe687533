// The servers' times as the user writes them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace base {

/// The long date, `separator` and the time of day, in the workstation's zone and the user's locale. A failure leaves
/// its cause in GetLastError.
std::optional<std::string> LocalDateAndTime(uint32_t secondsSince1970, std::string_view separator);

} // namespace base
