#include "orvex/management.h"

VEV_STATUS WINAPI VevGetNsmVersion(VEV_NSM_VERSION* version)
{
    if (!version)
        return VEV_BAD_ARGUMENT;
    *version = {.major = 7, .number = 700};
    return VEV_OK;
}
