// Bytes as text, for the lab's commands and for tests.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace lab {

/// Bytes written by hand, such as "0002 0000 6162"; blanks are ignored.
std::vector<uint8_t> FromHex(std::string_view hex);
std::string ToHex(std::span<const uint8_t> bytes);

} // namespace lab
