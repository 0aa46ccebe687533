// The order of names in a view file: Latin-1, without regard to case and accents.
#pragma once

#include <string_view>

namespace api {

/// Negative, zero or positive, like strcmp.
int Collate(std::string_view left, std::string_view right);

} // namespace api
