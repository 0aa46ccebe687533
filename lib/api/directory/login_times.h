// The text that says when logging in is allowed.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace api {

/// Turns "9:5-17:30,22:0-0:30" into "09:05-17:30,22:00-00:30". Nothing unless the text is empty or one to three ranges,
/// each ending after its start or in the first hour after midnight.
std::optional<std::string> NormalizeLoginTimes(std::string_view text);

} // namespace api
