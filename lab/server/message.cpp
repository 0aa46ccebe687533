/*
 * Reads and writes messages with the high byte first, and ends calls by throwing a Refusal. The
 * wider readers are built on U8 and Raw, which check the length, so a short message is rejected at
 * whichever field it breaks off. Each reader moves the decoder on, so fields must be read in the
 * order in which they were sent.
 */
#include "lab/server/message.h"

#include "orvex/rpc.h"

#include <algorithm>

namespace lab {

void Fail(uint16_t status)
{
    throw Refusal{VEV_RPC_ERROR, status};
}

void Reject(uint16_t status)
{
    throw Refusal{VEV_RPC_REJECTION, status};
}

uint8_t Decoder::U8()
{
    if (m_rest.empty())
        Reject(VEV_BAD_MESSAGE);
    const uint8_t value = m_rest.front();
    m_rest = m_rest.subspan(1);
    return value;
}

uint16_t Decoder::U16()
{
    // Read in a statement of its own, because the operands of | may be evaluated in either order
    // and the bytes could be swapped.
    const uint16_t high = U8();
    return high << 8 | U8();
}

uint32_t Decoder::U32()
{
    const uint32_t high = U16();
    return high << 16 | U16();
}

// The pad byte is not counted: "abc" takes six bytes, two for the length, three characters and one
// pad.
std::string Decoder::Text()
{
    const Bytes text = Raw(U16());
    if (text.size() % 2)
        U8();
    return {text.begin(), text.end()};
}

Bytes Decoder::Raw(size_t size)
{
    if (size > m_rest.size())
        Reject(VEV_BAD_MESSAGE);
    Bytes bytes(m_rest.begin(), m_rest.begin() + size);
    m_rest = m_rest.subspan(size);
    return bytes;
}

VEV_PORT Decoder::Port()
{
    VEV_PORT port;
    std::ranges::copy(Raw(sizeof port.bytes), port.bytes);
    return port;
}

VEV_NONCE Decoder::Nonce()
{
    VEV_NONCE nonce;
    std::ranges::copy(Raw(sizeof nonce.origin), nonce.origin);
    nonce.first = U32();
    nonce.second = U32();
    return nonce;
}

Encoder& Encoder::U8(uint8_t value)
{
    m_bytes.push_back(value);
    return *this;
}

Encoder& Encoder::U16(uint16_t value)
{
    return U8(value >> 8).U8(value & 0xFF);
}

Encoder& Encoder::U32(uint32_t value)
{
    return U16(value >> 16).U16(value & 0xFFFF);
}

// Pads to an even length, as Decoder::Text expects: "abc" becomes 00 03 61 62 63 00.
Encoder& Encoder::Text(std::string_view text)
{
    return U16(text.size()).Raw(text).Zeros(text.size() % 2);
}

Encoder& Encoder::Raw(std::span<const uint8_t> bytes)
{
    m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end());
    return *this;
}

Encoder& Encoder::Raw(std::string_view characters)
{
    return Raw({reinterpret_cast<const uint8_t*>(characters.data()), characters.size()});
}

Encoder& Encoder::Zeros(size_t count)
{
    // The bytes that resize adds to the vector are zero.
    m_bytes.resize(m_bytes.size() + count);
    return *this;
}

} // namespace lab
