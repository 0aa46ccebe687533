// What a failed request tells. Whoever has to know whether a failure may hide a success asks here.
#pragma once

#include "orvex/directory_records.h"

namespace wire {

/// Whether the request may have been carried out all the same, with only its answer lost or spoilt.
constexpr bool MayBeDone(uint32_t status)
{
    switch (status) {
    case VEV_TIMED_OUT:
    case VEV_BAD_MESSAGE:
    case VEV_NOT_A_SOCKET:
    case VEV_INTERRUPTED:
    case VEV_NO_MEMORY:
    case VEV_TRANSPORT_ERROR:
    case VEV_DV_SESSION_LOST:
        return true;
    default:
        return false;
    }
}

/// Whether the failure is only an outage, which says nothing about the object or about anybody's rights.
constexpr bool IsOutage(uint32_t status)
{
    switch (status) {
    case VEV_OK:
    case VEV_BAD_ARGUMENT:
    case VEV_NO_SUCH_PROCEDURE:
        return false;
    case VEV_DV_NO_SESSION:
    case VEV_DV_BUSY:
    case VEV_DV_UNAVAILABLE:
    case VEV_DV_SESSION_LOST:
        return true;
    default:
        return status <= VEV_TRANSPORT_ERROR;
    }
}

/// Whether the directory has answered that there is no such object.
constexpr bool MeansNoObject(uint32_t status)
{
    return status == VEV_DV_NO_SUCH_ORG || status == VEV_DV_NO_SUCH_GROUP || status == VEV_DV_NOT_FOUND;
}

} // namespace wire
