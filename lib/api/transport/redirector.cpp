#include "lib/api/transport/redirector.h"

#include "platform/base/immortal.h"
#include "platform/base/nt_device.h"
#include "platform/base/sync.h"

#include <memory>

namespace api {
namespace {

struct Redirector {
    base::CriticalSection lock;
    std::shared_ptr<base::NtHandle> device;
};

base::Immortal<Redirector> redirector;

std::shared_ptr<base::NtHandle> OpenRedirector()
{
    const std::scoped_lock lock(redirector->lock);
    if (base::NtHandle device;
        !redirector->device && base::OpenDevice(VEV_FILE_REDIRECTOR VEV_RDR_CONTROL_FILE, device) == base::kNtSuccess)
        redirector->device = std::make_shared<base::NtHandle>(std::move(device));
    return redirector->device;
}

} // namespace

Status CallRedirector(VEV_RDR_REQUEST& request) noexcept
{
    request.function = 0;
    request.service_id = VEV_RDR_FILE_SERVICE;
    return Guarded([&] {
        const auto device = OpenRedirector();
        if (!device)
            return VEV_NO_REDIRECTOR;
        const NTSTATUS status = base::ControlDevice(device->Get(), VEV_RDR_CONTROL_CODE, &request, sizeof request);
        // A failure whose low word happens to be 0 must not read as success.
        return status != base::kNtSuccess && LOWORD(status) == 0 ? VEV_NO_REDIRECTOR : LOWORD(status);
    });
}

void CloseRedirector() noexcept
{
    const std::scoped_lock lock(redirector->lock);
    redirector->device.reset();
}

} // namespace api
