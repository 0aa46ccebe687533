#include "orvex/workstation.h"
#include "platform/base/library.h"

namespace {

/// The linker's time stamp.
VEV_TIME_T BuildTime()
{
    const auto* image = reinterpret_cast<const uint8_t*>(base::ThisModule());
    const auto* start = reinterpret_cast<const IMAGE_DOS_HEADER*>(image);
    return reinterpret_cast<const IMAGE_NT_HEADERS*>(image + start->e_lfanew)->FileHeader.TimeDateStamp;
}

} // namespace

VEV_STATUS WINAPI VevGetApiVersion(VEV_API_VERSION* version)
{
    if (version)
        *version = {5, 600, 11, BuildTime()};
    return VEV_OK;
}
