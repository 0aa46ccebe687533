// Which protocols the workstation has, and which this process prefers.
#include "orvex/sockets.h"
#include "orvex/status.h"
#include "platform/base/guarded.h"
#include "platform/base/process.h"
#include "platform/base/strings.h"

#include <atomic>

namespace {

std::atomic<uint16_t> available;
std::atomic<uint16_t> preferred = VEV_PROTOCOL_NATIVE;

bool HasNativeProtocol()
{
    uint32_t socket;
    const VEV_STATUS status =
        VevOpenSocket(&socket, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, nullptr, VEV_ANY_PORT);
    if (status == VEV_OK)
        VevCloseSocket(socket);
    return status != VEV_BAD_FAMILY && status != VEV_NOT_SUPPORTED;
}

/// The protocols that the environment asks for. The first becomes the preference if there is none.
uint16_t ReadProtocolSequence()
{
    uint16_t requested = 0;
    base::Guarded([&] {
        const std::string sequence = base::ReadEnvironment("TOL_PROTSEQ").value_or("");
        for (const std::string_view keyword : base::Split(sequence, ':')) {
            const uint16_t protocol = keyword == "IP" ? VEV_PROTOCOL_IP : keyword == "OIP" ? VEV_PROTOCOL_NATIVE : 0;
            requested |= protocol;
            if (preferred == 0)
                preferred = protocol;
        }
    });
    return requested;
}

} // namespace

uint16_t WINAPI VevGetProtocolAvail()
{
    if (available == 0) {
        const uint16_t found = HasNativeProtocol() ? VEV_PROTOCOL_NATIVE : 0;
        static const uint16_t requested = ReadProtocolSequence();
        available = (found & requested) ? (found & requested) : found;
    }
    return available;
}

uint16_t WINAPI VevSetProtocolAvail(uint16_t protocols)
{
    VevGetProtocolAvail();
    return available = protocols;
}

uint16_t WINAPI VevGetProtocolPref()
{
    if (preferred == 0) {
        const uint16_t protocols = VevGetProtocolAvail();
        if (preferred == 0)
            preferred = (protocols & VEV_PROTOCOL_IP) ? VEV_PROTOCOL_IP : (protocols & VEV_PROTOCOL_NATIVE);
    }
    return preferred;
}

uint16_t WINAPI VevSetProtocolPref(uint16_t protocol)
{
    return preferred = protocol;
}
