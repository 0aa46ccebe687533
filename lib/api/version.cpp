#include "orvex/workstation.h"

VEV_STATUS WINAPI VevGetApiVersion(VEV_API_VERSION* version)
{
    if (version)
        *version = {5, 600, 11, ORVEX_BUILD_TIME};
    return VEV_OK;
}
