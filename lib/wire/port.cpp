#include "lib/wire/port.h"

#include "lib/wire/codec.h"

namespace wire {

// The native family is stored big-endian like the other fields, every other family as a socket address has it.

Address AddressOf(const VEV_PORT& port)
{
    Address address;
    Reader(port.bytes)(address.family, address.network, address.subnetwork, address.number, address.firstExtra,
                       address.secondExtra, address.extraWord);
    if (address.family != VEV_FAMILY_NATIVE)
        address.family = __builtin_bswap16(address.family);
    return address;
}

VEV_PORT PortAt(const Address& address)
{
    VEV_PORT port;
    uint8_t* next = port.bytes;
    const auto put = [&](auto value) {
        for (size_t i = sizeof value; i-- > 0;)
            *next++ = static_cast<uint8_t>(value >> (8 * i));
    };
    put(address.family == VEV_FAMILY_NATIVE ? address.family : __builtin_bswap16(address.family));
    put(address.network);
    put(address.subnetwork);
    put(address.number);
    put(address.firstExtra);
    put(address.secondExtra);
    put(address.extraWord);
    return port;
}

VEV_PORT NullIfBlank(const VEV_PORT& port)
{
    constexpr std::string_view kBlank = "000000";
    return std::equal(kBlank.begin(), kBlank.end(), port.bytes) ? kNullPort : port;
}

VEV_PORT ServerPort(uint32_t network, uint16_t number)
{
    return PortAt({.network = network, .subnetwork = kServerSubnetwork, .number = number});
}

VEV_PORT WithNumber(const VEV_PORT& port, uint16_t number)
{
    constexpr size_t kNumberOffset = 8;
    VEV_PORT other = port;
    other.bytes[kNumberOffset] = static_cast<uint8_t>(number >> 8);
    other.bytes[kNumberOffset + 1] = static_cast<uint8_t>(number);
    return other;
}

bool IsSameMachine(const VEV_PORT& left, const VEV_PORT& right)
{
    const Address a = AddressOf(left);
    const Address b = AddressOf(right);
    return a.network == b.network && a.subnetwork == b.subnetwork;
}

bool IsBroadcast(const VEV_PORT& port)
{
    return AddressOf(port).network >> 24 == 0xFF;
}

bool CanAnswer(const VEV_PORT& sender, const VEV_PORT& called)
{
    return AddressOf(called).family != VEV_FAMILY_NATIVE || IsBroadcast(called) || IsSameMachine(sender, called);
}

} // namespace wire
