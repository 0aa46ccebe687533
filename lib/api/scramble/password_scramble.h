// The one-way scramble that a password undergoes before it leaves the machine. The login service must compute the
// same. The constants are this project's own, so only the lab's does. Free of windows.h.
#pragma once

#include <cstdint>
#include <span>

namespace api {

constexpr size_t kPasswordBufferSize = 16;

/// Turns a password of at most 15 characters into 11 characters and zeros that fit this challenge alone.
void ScramblePassword(std::span<char, kPasswordBufferSize> password, uint32_t challenge);

} // namespace api
