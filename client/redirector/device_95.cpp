/*
 * Sends request blocks to the Windows 95 redirector through a single virtual device, which
 * SendToDevice opens on first need and RedirCloseDevice closes. The service in a request plays no
 * part in choosing the device.
 */
#include "client/redirector/device.h"
#include "platform/base/immortal.h"
#include "platform/base/virtual_device.h"

namespace redirector {
namespace {

/// One device serves files and printers.
base::Immortal<base::VirtualDevice> g_device;

} // namespace

uint32_t RedirOpenDevice(uint16_t)
{
    if (!*g_device)
        *g_device = base::OpenVirtualDevice(VEV_REDIRECTOR_95);
    return *g_device ? VEV_OK : VEV_NO_REDIRECTOR;
}

uint32_t RedirCloseDevice()
{
    // A handle that fails to close is kept, so that closing can be tried again.
    if (*g_device && !base::CloseVirtualDevice(g_device->Get()))
        return VEV_NO_REDIRECTOR;
    g_device->Release();
    return VEV_OK;
}

uint32_t SendToDevice(VEV_RDR_REQUEST& request)
{
    if (const uint32_t status = RedirOpenDevice(request.service_id))
        return status;
    return base::ControlVirtualDevice(g_device->Get(), VEV_CONTROL_REQUEST_95, &request, sizeof request);
}

} // namespace redirector
