// Dates and times as the user's locale writes them, which is how scripts read and write them too.
#pragma once

#include "orvex/servers.h"
#include "platform/appfw/automation/com_ptr.h"

#include <optional>
#include <string>

namespace ole {

/// A directory time, in the time server's zone. Empty for 0, which means never.
std::string FormatTimeText(uint32_t raw);

/// The day alone; empty when there is no such day.
std::string FormatDate(SYSTEMTIME day);
/// Midnight of the day that the text names.
std::optional<SYSTEMTIME> ParseDate(const std::string& text);
/// Whether that midnight is still to come.
bool LiesAhead(SYSTEMTIME day);

/// In minutes since midnight.
std::optional<int> ParseTimeOfDay(std::string_view text);

} // namespace ole
