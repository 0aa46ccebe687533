#include "client/hooks/dos_device/sockets/stack_device.h"

#include "client/hooks/dos_device/sockets/records.h"
#include "platform/base/immortal.h"
#include "platform/base/nt_device.h"
#include "platform/base/sync.h"

#include <memory>
#include <vector>

namespace dos {
namespace {

base::Immortal<base::CriticalSection> g_lock;

/// Closes when the last call that uses it has returned.
class Device {
public:
    explicit Device(base::NtHandle handle) : m_handle(std::move(handle))
    {
        while (m_freeEvents.size() < kKeptEvents)
            m_freeEvents.push_back(base::MakeManualEvent());
    }

    VEV_STATUS Call(uint16_t opcode, uint16_t process, void* argument)
    {
        VEV_SOCKET_CALL call{opcode, VEV_OK, GetCurrentProcessId(), process, argument};
        base::KernelHandle event = TakeEvent();
        const bool sent = event && base::ControlDevice(m_handle.Get(), VEV_STACK_CONTROL_CODE, &call, sizeof call,
                                                       event.Get()) == base::kNtSuccess;
        const std::scoped_lock lock(*g_lock);
        if (event && m_freeEvents.size() < kKeptEvents)
            m_freeEvents.push_back(std::move(event));
        return sent ? call.result : VEV_NO_PROTOCOL_STACK;
    }

private:
    static constexpr size_t kKeptEvents = 32;

    base::KernelHandle TakeEvent()
    {
        const std::scoped_lock lock(*g_lock);
        if (m_freeEvents.empty())
            return base::MakeManualEvent();
        base::KernelHandle event = std::move(m_freeEvents.back());
        m_freeEvents.pop_back();
        return event;
    }

    const base::NtHandle m_handle;
    std::vector<base::KernelHandle> m_freeEvents;
};

base::Immortal<std::shared_ptr<Device>> g_device;

std::shared_ptr<Device> OpenDevice()
{
    const std::scoped_lock lock(*g_lock);
    if (base::NtHandle handle; !*g_device && base::OpenDevice(kDosStackDevice, handle) == base::kNtSuccess)
        *g_device = std::make_shared<Device>(std::move(handle));
    return *g_device;
}

} // namespace

VEV_STATUS CallStack(uint16_t opcode, uint16_t process, void* argument)
{
    const std::shared_ptr<Device> device = OpenDevice();
    return device ? device->Call(opcode, process, argument) : VEV_NO_PROTOCOL_STACK;
}

void CloseStack()
{
    std::unique_lock lock(*g_lock);
    const std::shared_ptr<Device> device = std::move(*g_device);
    lock.unlock();
    if (device)
        device->Call(VEV_OP_DONE, 0, nullptr);
}

} // namespace dos
