#include "lib/wire/port.h"
#include "orvex/sockets.h"

#include <cstdio>

namespace {

const VEV_PORT& OrNullPort(const VEV_PORT* port)
{
    return port ? *port : wire::kNullPort;
}

template <typename T>
void CopyIfBoth(const T* source, T* destination)
{
    if (source && destination)
        *destination = *source;
}

} // namespace

VEV_STATUS WINAPI VevSetPortNull(VEV_PORT* port)
{
    return VevCopyPort(nullptr, port);
}

VEV_STATUS WINAPI VevCopyPort(const VEV_PORT* source, VEV_PORT* destination)
{
    CopyIfBoth(&OrNullPort(source), destination);
    return VEV_OK;
}

uint16_t WINAPI VevComparePorts(const VEV_PORT* left, const VEV_PORT* right)
{
    return OrNullPort(left) == OrNullPort(right);
}

void WINAPI VevGetPortFields(const VEV_PORT* port, uint16_t* family, uint32_t* network, uint16_t* subnetwork,
                             uint16_t* number, uint8_t* firstExtra, uint8_t* secondExtra, uint32_t* extraWord)
{
    const wire::Address address = wire::AddressOf(OrNullPort(port));
    CopyIfBoth(&address.family, family);
    CopyIfBoth(&address.network, network);
    CopyIfBoth(&address.subnetwork, subnetwork);
    CopyIfBoth(&address.number, number);
    CopyIfBoth(&address.firstExtra, firstExtra);
    CopyIfBoth(&address.secondExtra, secondExtra);
    CopyIfBoth(&address.extraWord, extraWord);
}

void WINAPI VevSetPortFields(const uint16_t* family, const uint32_t* network, const uint16_t* subnetwork,
                             const uint16_t* number, const uint8_t* firstExtra, const uint8_t* secondExtra,
                             const uint32_t* extraWord, VEV_PORT* port)
{
    if (!port)
        return;
    wire::Address address = wire::AddressOf(*port);
    CopyIfBoth(family, &address.family);
    CopyIfBoth(network, &address.network);
    CopyIfBoth(subnetwork, &address.subnetwork);
    CopyIfBoth(number, &address.number);
    CopyIfBoth(firstExtra, &address.firstExtra);
    CopyIfBoth(secondExtra, &address.secondExtra);
    CopyIfBoth(extraWord, &address.extraWord);
    *port = wire::PortAt(address);
}

const char* WINAPI VevAddrToStr(const VEV_PORT* port)
{
    static char text[32];
    if (const wire::Address address = wire::AddressOf(OrNullPort(port)); address.family == VEV_FAMILY_NATIVE) {
        std::snprintf(text, sizeof text, "%d:%d[%d]", static_cast<int>(address.network), address.subnetwork,
                      address.number & wire::kPortNumberMask);
    }
    return text;
}
