#pragma once

#include <compare>
#include <string>

namespace attredit {

/// The order of a scan's rows: names without regard to case and with letters first, then "<vendor:attribute>" by
/// number.
std::weak_ordering CompareRecordNames(const std::string& left, const std::string& right);

} // namespace attredit
