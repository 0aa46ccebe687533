/*
 * Carries requests to the file redirector over a handle of its own, apart from those of
 * SendToDevice. Transact fills in the block and calls SendToFileDevice, which opens the device on
 * first need.
 */
#include "client/redirector/dos_requests.h"

#include "client/redirector/device.h"
#include "platform/base/immortal.h"
#include "platform/base/nt_device.h"
#include "platform/base/strings.h"

namespace redirector {
namespace {

base::Immortal<base::NtHandle> g_device;

uint32_t SendToFileDevice(VEV_RDR_REQUEST& request)
{
    if (!*g_device && base::OpenDevice(VEV_FILE_REDIRECTOR, *g_device, SYNCHRONIZE, 0) != base::kNtSuccess)
        return VEV_NO_REDIRECTOR;
    return base::ControlDevice(g_device->Get(), VEV_RDR_CONTROL_CODE, &request, sizeof request);
}

} // namespace

uint32_t RedirFileRequest(uint16_t function, uint16_t service, VEV_RDR_REQUEST& request)
{
    const uint32_t status = Transact(function, service, request, SendToFileDevice);
    if (status == VEV_BAD_VARIABLE) {
        const std::string text = base::Format("rc=%d, function=%d, service_id=%d, TolCmd=%d\n",
                                              static_cast<int>(status), function, service, request.TolCmd);
        // The box waits for the user, so the caller gets its status only after it has been
        // dismissed.
        MessageBoxA(nullptr, text.c_str(), "ORXVDD.DLL", MB_ICONINFORMATION);
    }
    return status;
}

uint32_t RedirFileClose()
{
    // Release empties g_device before the close is tried, so the next request opens the device
    // anew even if closing failed.
    return *g_device ? base::CloseNtHandle(g_device->Release()) : VEV_OK;
}

} // namespace redirector
