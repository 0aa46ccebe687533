// The service categories that a module handles, or that the list is to show.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace console {

using CServiceCategoryArray = std::vector<int32_t>;

/// The decimal number with which a text starts, after any blanks.
std::optional<int32_t> LeadingNumber(std::string_view text);

/// Numbers with commas between them. What is no number repeats the one before; the result is never empty, because
/// it is kAnyCategory by default.
CServiceCategoryArray ParseCategories(std::string_view text);

} // namespace console
