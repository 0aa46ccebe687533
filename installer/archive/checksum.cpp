#include "installer/archive/checksum.h"

#include <array>

namespace installer {
namespace {

constexpr uint32_t kPolynomial = 0xEDB88320;

constexpr auto kTable = [] {
    std::array<uint32_t, 256> table{};
    for (uint32_t byte = 0; byte < table.size(); ++byte) {
        uint32_t value = byte;
        for (int bit = 0; bit < 8; ++bit)
            value = (value >> 1) ^ (value & 1 ? kPolynomial : 0);
        table[byte] = value;
    }
    return table;
}();

constexpr uint32_t Step(uint32_t checksum, uint8_t byte)
{
    return ((checksum & 0x3FFFFFC0) >> 6) ^ kTable[(checksum ^ byte) & 0xFF];
}

// A step is linear, so the checksum after a run of bytes is the XOR of what each byte of the run, and each byte of the
// checksum before it, would give alone. Looked up that way, no lookup has to wait for the one before.
constexpr size_t kRun = 8;

struct RunTables {
    uint32_t ofChecksum[4][256];
    uint32_t ofRun[kRun][256];
};

constexpr uint32_t AfterZeros(uint32_t checksum, size_t count)
{
    return count == 0 ? checksum : AfterZeros(Step(checksum, 0), count - 1);
}

constexpr RunTables kShares = [] {
    RunTables shares{};
    for (uint32_t byte = 0; byte < 256; ++byte) {
        for (size_t place = 0; place < 4; ++place)
            shares.ofChecksum[place][byte] = AfterZeros(byte << 8 * place, kRun);
        for (size_t place = 0; place < kRun; ++place)
            shares.ofRun[place][byte] = AfterZeros(Step(0, byte), kRun - 1 - place);
    }
    return shares;
}();

} // namespace

uint32_t AddToChecksum(uint32_t checksum, std::span<const uint8_t> bytes)
{
    for (; bytes.size() >= kRun; bytes = bytes.subspan(kRun)) {
        uint32_t next = 0;
        for (size_t place = 0; place < kRun; ++place)
            next ^= kShares.ofRun[place][bytes[place]];
        for (size_t place = 0; place < 4; ++place)
            next ^= kShares.ofChecksum[place][checksum >> 8 * place & 0xFF];
        checksum = next;
    }
    for (const uint8_t byte : bytes)
        checksum = Step(checksum, byte);
    return checksum;
}

} // namespace installer
