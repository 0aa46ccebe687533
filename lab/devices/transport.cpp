// The transport's device, as the WinSock helper and the performance library use it.
#include "client/hooks/transport_device.h"
#include "lab/devices/device.h"
#include "lab/shared/host_calls.h"
#include "platform/base/strings.h"

#include <numeric>

namespace lab {
namespace {

NTSTATUS ControlTransport(ULONG code, std::span<uint8_t> block)
{
    // The size must match exactly, unlike the redirector's check, which also takes longer blocks.
    if (code == VEV_WSH_CONTROL_CODE && block.size() == sizeof(VEV_WSH_REQUEST)) {
        const auto& request = *reinterpret_cast<const VEV_WSH_REQUEST*>(block.data());
        RecordHostCall(base::Format("driver transport kind %u value %d", request.kind, request.value));
        return base::kNtSuccess;
    }
    if (code == VEV_PERF_CONTROL_CODE && block.size() == sizeof(VEV_PERF_BLOCK)) {
        auto& counters = reinterpret_cast<VEV_PERF_BLOCK*>(block.data())->counters;
        // The counters become 1, 2, 3 and so on in the order of the array, so a reader that picks
        // the wrong one gets a visibly different number.
        std::iota(std::begin(counters), std::end(counters), 1);
        return base::kNtSuccess;
    }
    return kNtInvalidRequest;
}

// Both names lead to the same function, so a caller gets the same answers through either.
const DeviceRegistration kDevice(VEV_TRANSPORT_DEVICE, ControlTransport);
const DeviceRegistration kFile(VEV_TRANSPORT_FILE, ControlTransport);

} // namespace
} // namespace lab
