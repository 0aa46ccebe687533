// The older agent does not list its protocols; they follow from its interfaces.
#pragma once

#include "lib/nsm/older/interface_types.h"
#include "orvex/management_protocols.h"

namespace nsm {

/// The interface type of a protocol that has no counters of its own and runs on any interface.
constexpr int16_t kAnyInterface = 0;

struct OlderProtocol {
    uint16_t family;
    int16_t interfaceType;
    uint16_t id;
    const char* name;
    uint16_t layer;
};

constexpr OlderProtocol kOlderProtocols[] = {
    {VEV_PSTK_FAMILY_ORVEX, kOrvexIpCounters, 2, "IP", 3},
    {VEV_PSTK_FAMILY_ORVEX, kAnyInterface, 5, "SPP", 4},
    {VEV_PSTK_FAMILY_ORVEX, kServerToServerInterface, 9, "Svr-to-Svr IP", 3},
    {VEV_PSTK_FAMILY_TCPIP, kArpCounters, 1, "ARP", 2},
    {VEV_PSTK_FAMILY_TCPIP, kIpCounters, 2, "IP", 3},
    {VEV_PSTK_FAMILY_TCPIP, kIcmpCounters, 4, "ICMP", 3},
};

constexpr const char* OlderFamilyName(uint16_t family)
{
    return family == VEV_PSTK_FAMILY_ORVEX ? "ORVEX" : "TCP/IP";
}

} // namespace nsm
