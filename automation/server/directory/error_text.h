// The wording of a status.
#pragma once

#include <cstdint>
#include <string>

namespace ole {

/// Asks the server behind drive Z:. When it cannot say, the text at least gives the number.
std::string FormatErrorText(int32_t status);

} // namespace ole
