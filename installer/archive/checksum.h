#pragma once

#include <cstdint>
#include <span>

namespace installer {

/// Carries an entry's checksum, which starts at 0, over more bytes. It has the table of CRC-32, but shifts by 6 bits
/// and inverts nothing: the archives in the field were made that way.
uint32_t AddToChecksum(uint32_t checksum, std::span<const uint8_t> bytes);

} // namespace installer
