#include "lib/api/transport/protocol_stack.h"

#include "platform/base/immortal.h"
#include "platform/base/nt_device.h"
#include "platform/base/process.h"
#include "platform/base/sync.h"

#include <cstdio>
#include <memory>
#include <vector>

namespace api {
namespace {

/// An open device and the events on which its requests wait. Calls share it, so that closing the session cannot take
/// the handle from under one of them.
class Session {
public:
    explicit Session(base::NtHandle device) : m_device(std::move(device)) { m_idleEvents.reserve(kPooledEvents); }

    NTSTATUS Send(VEV_SOCKET_CALL& call)
    {
        base::KernelHandle event = TakeEvent();
        if (!event)
            return static_cast<NTSTATUS>(STATUS_NO_MEMORY);
        call.processId = GetCurrentProcessId();
        const NTSTATUS status =
            base::ControlDevice(m_device.Get(), VEV_STACK_CONTROL_CODE, &call, sizeof call, event.Get());
        GiveBack(std::move(event));
        return status;
    }

    NTSTATUS CloseDevice() { return base::CloseNtHandle(m_device.Release()); }

private:
    static constexpr size_t kPooledEvents = 32;

    base::KernelHandle TakeEvent()
    {
        const std::scoped_lock lock(m_poolLock);
        if (m_idleEvents.empty())
            return base::MakeManualEvent();
        base::KernelHandle event = std::move(m_idleEvents.back());
        m_idleEvents.pop_back();
        return event;
    }

    void GiveBack(base::KernelHandle event)
    {
        const std::scoped_lock lock(m_poolLock);
        if (m_idleEvents.size() < kPooledEvents)
            m_idleEvents.push_back(std::move(event));
    }

    base::NtHandle m_device;
    base::CriticalSection m_poolLock;
    std::vector<base::KernelHandle> m_idleEvents;
};

struct Stack {
    base::CriticalSection openLock;
    std::shared_ptr<Session> session;
};

base::Immortal<Stack> stack;

std::shared_ptr<Session> OpenSession()
{
    const std::scoped_lock lock(stack->openLock);
    if (!stack->session) {
        base::NtHandle device;
        if (base::OpenDevice(VEV_STACK_DEVICE + base::WindowsUserName(), device) != base::kNtSuccess)
            return nullptr;
        auto session = std::make_shared<Session>(std::move(device));
        if (VEV_SOCKET_CALL call{VEV_OP_OPEN_SESSION}; session->Send(call) == base::kNtSuccess)
            stack->session = std::move(session);
    }
    return stack->session;
}

} // namespace

Status SocketCall(uint16_t opcode, void* argument, uint32_t threadId) noexcept
{
    return Guarded([&] {
        VEV_SOCKET_CALL call{.opcode = opcode, .threadId = threadId, .argument = argument};
        const auto session = OpenSession();
        return session && session->Send(call) == base::kNtSuccess ? call.result : VEV_NO_PROTOCOL_STACK;
    });
}

void CloseStackSession() noexcept
{
    const std::scoped_lock lock(stack->openLock);
    if (!stack->session)
        return;
    VEV_SOCKET_CALL call{VEV_OP_DONE};
    if (const NTSTATUS status = stack->session->Send(call)) {
        std::printf("  Error: VevCallSocket, CNTL_SESOPEN failed %lx\n", status);
        return;
    }
    // A call that is still returning closes the device when it lets go of the session.
    if (const auto session = std::move(stack->session); session.use_count() == 1) {
        if (const NTSTATUS status = session->CloseDevice())
            std::printf("  Error: NtClose %lx\n", status);
    }
}

} // namespace api
