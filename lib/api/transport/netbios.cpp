// This client has no NetBIOS; the functions exist for the programs that link them.
#include "orvex/sockets.h"

#include <cstring>

namespace {

VEV_STATUS Clear(char* buffer, size_t size)
{
    if (buffer)
        std::memset(buffer, 0, size);
    return VEV_OK;
}

} // namespace

VEV_STATUS WINAPI VevAddNbName(const char*)
{
    return VEV_OK;
}

VEV_STATUS WINAPI VevDeleteNbName(const char*)
{
    return VEV_OK;
}

VEV_STATUS WINAPI VevEndNbSession(uint16_t)
{
    return VEV_OK;
}

VEV_STATUS WINAPI VevGetNbAdapterStatus(const char*, void*)
{
    return VEV_OK;
}

VEV_STATUS WINAPI VevResetNbAdapter(uint16_t, uint16_t)
{
    return VEV_OK;
}

VEV_STATUS WINAPI VevSetNbMachineName(const char*)
{
    return VEV_OK;
}

VEV_STATUS WINAPI VevSetNbPermid(const uint8_t*)
{
    return VEV_OK;
}

VEV_STATUS WINAPI VevSetNbService(const char*)
{
    return VEV_OK;
}

VEV_STATUS WINAPI VevGetNbMachineName(char name[VEV_NETBIOS_NAME_SIZE])
{
    return Clear(name, VEV_NETBIOS_NAME_SIZE);
}

VEV_STATUS WINAPI VevGetNbService(char service[VEV_NAME_SIZE])
{
    return Clear(service, VEV_NAME_SIZE);
}

VEV_STATUS WINAPI VevGetNbNameInfo(const char*, VEV_PORT* port)
{
    return VevSetPortNull(port);
}
