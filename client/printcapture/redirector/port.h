#pragma once

#include <cstdint>

namespace capture {

/// Obeys the back end's signals for a port until it is told to end. A port that another instance serves is left alone.
void ServePort(uint32_t port);

} // namespace capture
