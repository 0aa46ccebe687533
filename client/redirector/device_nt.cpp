/*
 * Sends request blocks to two Windows NT devices, one for files and one for printers, each opened
 * on first need and kept until RedirCloseDevice. DeviceOf picks the handle by the block's
 * service_id, which must therefore be set before SendToDevice, as Transact does.
 */
#include "client/redirector/device.h"
#include "platform/base/immortal.h"
#include "platform/base/nt_device.h"

namespace redirector {
namespace {

base::Immortal<base::NtHandle> g_files;
base::Immortal<base::NtHandle> g_printers;

base::NtHandle& DeviceOf(uint16_t service)
{
    return service == VEV_RDR_PRINT_SERVICE ? *g_printers : *g_files;
}

bool Close(base::NtHandle& device)
{
    if (device && base::CloseNtHandle(device.Get()) != base::kNtSuccess)
        return false;
    device.Release();
    return true;
}

} // namespace

uint32_t RedirOpenDevice(uint16_t service)
{
    // Any service but VEV_RDR_PRINT_SERVICE counts as files, as in DeviceOf. The two choices must
    // agree, or a handle would stand for the wrong device.
    const char* name = service == VEV_RDR_PRINT_SERVICE ? VEV_PRINT_REDIRECTOR VEV_RDR_CONTROL_FILE
                                                        : VEV_FILE_REDIRECTOR VEV_RDR_CONTROL_FILE;
    base::NtHandle& device = DeviceOf(service);
    return device || base::OpenDevice(name, device) == base::kNtSuccess ? VEV_OK : VEV_NO_REDIRECTOR;
}

uint32_t RedirCloseDevice()
{
    // A statement of its own, so that the printers are closed even when this fails.
    const bool filesClosed = Close(*g_files);
    return Close(*g_printers) && filesClosed ? VEV_OK : VEV_NO_REDIRECTOR;
}

uint32_t SendToDevice(VEV_RDR_REQUEST& request)
{
    if (const uint32_t status = RedirOpenDevice(request.service_id))
        return status;
    return base::ControlDevice(DeviceOf(request.service_id).Get(), VEV_RDR_CONTROL_CODE, &request, sizeof request);
}

uint32_t RedirFsControl(uint32_t code, void* buffer, uint32_t length)
{
    if (const uint32_t status = RedirOpenDevice(VEV_RDR_FILE_SERVICE))
        return status;
    return base::ControlFileSystem(g_files->Get(), code, buffer, length);
}

} // namespace redirector
