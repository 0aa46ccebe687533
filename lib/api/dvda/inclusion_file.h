// The text form of a service's inclusions: entries of a LABEL line, DESC lines and an ADDR line. Free of windows.h.
#pragma once

#include "lib/wire/status.h"

#include <string_view>

namespace api {

/// `linesRead` ends at the faulty line.
Status CheckInclusions(std::string_view text, uint32_t& linesRead);

} // namespace api
