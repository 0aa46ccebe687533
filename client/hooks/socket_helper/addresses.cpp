// What the helper says about the transport as a whole: its sockets, its protocol and its addresses.
#include "client/hooks/socket_helper/interface.h"

#include "client/hooks/socket_helper/mapping.h"
#include "orvex/client_common.h"
#include "platform/base/trace.h"

#include <nspapi.h>

#include <cstring>

namespace socket_helper {
namespace {

struct [[gnu::packed]] Address {
    uint16_t family;
    uint32_t network;
    uint16_t subnetwork;
    uint16_t port;
    uint8_t hops;
    uint8_t zeros[5];
};
static_assert(sizeof(Address) == kAddressSize);

} // namespace
} // namespace socket_helper

using namespace socket_helper;

extern "C" BOOL WINAPI DllMain(HINSTANCE instance, DWORD reason, void* reserved)
{
    return DLLEntryPoint(instance, reason, reserved);
}

DWORD WINAPI WSHGetWinsockMapping(void* buffer, DWORD length)
{
    base::Trace("$WSHORX - Get winsock mapping.\n");
    if (buffer && length >= sizeof kMapping)
        std::memcpy(buffer, &kMapping, sizeof kMapping);
    return sizeof kMapping;
}

int WINAPI WSHEnumProtocols(int*, wchar_t*, void* buffer, DWORD* length)
{
    constexpr DWORD kNeeded = 72;
    constexpr DWORD kServiceFlags = 0x1026;
    constexpr wchar_t kName[] = L"VEV";
    const DWORD given = *length;
    *length = kNeeded;
    if (!buffer || given < kNeeded)
        return -1;
    // Records of other helpers will follow this one, so texts are placed from the end.
    void* name = std::memcpy(static_cast<char*>(buffer) + (given & ~1) - sizeof kName, kName, sizeof kName);
    *static_cast<PROTOCOL_INFOW*>(buffer) = {.dwServiceFlags = kServiceFlags,
                                             .iAddressFamily = kFamily,
                                             .iMaxSockAddr = kAddressSize,
                                             .iMinSockAddr = kAddressSize,
                                             .iSocketType = kSequenced,
                                             .iProtocol = kUsualProtocol,
                                             .lpProtocol = static_cast<wchar_t*>(name)};
    return 1;
}

int WINAPI WSHGetSockaddrType(void* given, DWORD length, AddressInfo* info)
{
    auto* address = static_cast<Address*>(given);
    if (length >= sizeof address->family && address->family != kFamily)
        return WSAEAFNOSUPPORT;
    if (length < sizeof *address)
        return WSAEFAULT;
    const bool isBroadcast = address->network == UINT32_MAX && address->subnetwork == UINT16_MAX;
    info->endpoint = address->port == 0 ? AddressKind::Wildcard : AddressKind::Normal;
    info->address = address->port != 0 && isBroadcast ? AddressKind::Broadcast : info->endpoint;
    std::memset(address->zeros, 0, sizeof address->zeros);
    return 0;
}

int WINAPI WSHGetWildcardSockaddr(void*, void* address, int* length)
{
    if (*length < kAddressSize)
        return WSAEFAULT;
    *static_cast<Address*>(address) = {kFamily};
    *length = kAddressSize;
    return 0;
}
