// The servers' own reading and writing of messages. It shares nothing with the client's, so that a mistake is not
// made on both sides.
#pragma once

#include "lab/shared/frame.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace lab {

using Bytes = std::vector<uint8_t>;

/// What a handler throws to end a call with a status.
struct Refusal {
    uint16_t replyType;
    uint16_t status;
};

/// Ends the call with an error reply: the procedure failed.
[[noreturn]] void Fail(uint16_t status);
/// Ends the call with a rejection: the service does not take it.
[[noreturn]] void Reject(uint16_t status);

/// Reading past the end rejects the call with status 107.
class Decoder {
public:
    explicit Decoder(std::span<const uint8_t> bytes) : m_rest(bytes) {}

    uint8_t U8();
    uint16_t U16();
    uint32_t U32();
    /// A counted string and its pad byte.
    std::string Text();
    Bytes Raw(size_t size);
    Bytes Rest() { return Raw(m_rest.size()); }
    VEV_PORT Port();
    VEV_NONCE Nonce();

    size_t Remaining() const { return m_rest.size(); }

private:
    std::span<const uint8_t> m_rest;
};

class Encoder {
public:
    Encoder() { m_bytes.reserve(kUsualSize); }

    Encoder& U8(uint8_t value);
    Encoder& U16(uint16_t value);
    Encoder& U32(uint32_t value);
    Encoder& Text(std::string_view text);
    Encoder& Raw(std::span<const uint8_t> bytes);
    Encoder& Raw(std::string_view characters);
    Encoder& Zeros(size_t count);
    Encoder& Port(const VEV_PORT& port) { return Raw(port.bytes); }
    Encoder& Nonce(const VEV_NONCE& nonce) { return Raw(nonce.origin).U32(nonce.first).U32(nonce.second); }

    const Bytes& Written() const { return m_bytes; }

private:
    /// Growing byte by byte would show in the benchmarks, which measure the client.
    static constexpr size_t kUsualSize = 128;

    Bytes m_bytes;
};

} // namespace lab
