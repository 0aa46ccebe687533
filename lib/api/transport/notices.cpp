// Socket notices, delivered to a callback or to a window.
#include "lib/api/transport/protocol_stack.h"
#include "platform/base/sync.h"

#include <process.h>

#include <atomic>
#include <memory>

namespace {

/// The thread that serves the current registration. An earlier one sees that it is not, and ends.
std::atomic<DWORD> notifyThread;

void DeliverNotices(VEV_SOCKET_NOTIFY& registration)
{
    const auto isCurrent = [] { return notifyThread == GetCurrentThreadId(); };
    for (uint32_t state = VEV_NOTIFY_FIRST_WAIT; isCurrent(); state = VEV_NOTIFY_NEXT_WAIT) {
        registration.state = state;
        registration.notice = 0;
        const Status status = api::SocketCall(VEV_OP_NOTIFY, &registration);
        if (!isCurrent())
            return;
        registration.value = registration.callback(registration.notice, status);
        if (status != VEV_OK && status != VEV_TIMED_OUT)
            return;
    }
}

} // namespace

VEV_STATUS WINAPI VevSocketNotify(VEV_NOTIFY_CALLBACK callback, uint32_t context, uint16_t initialValue)
{
    bool onNotifyThread = false;
    const Status status = Guarded([&] {
        // The driver keeps using this block while notices are registered. Each registration has its own, so that one
        // which is refused leaves the former alone.
        const auto registration = std::make_shared<VEV_SOCKET_NOTIFY>(VEV_SOCKET_NOTIFY{
            .value = initialValue, .callback = callback, .context = context, .state = VEV_NOTIFY_REGISTER});
        if (const Status refusal = api::SocketCall(VEV_OP_NOTIFY, registration.get()))
            return refusal;
        onNotifyThread = notifyThread.exchange(0) == GetCurrentThreadId();
        if (!callback)
            return VEV_OK;
        const base::KernelHandle thread =
            base::StartThread([registration] { DeliverNotices(*registration); }, CREATE_SUSPENDED);
        if (!thread)
            return VEV_NO_MEMORY;
        notifyThread = GetThreadId(thread.Get());
        ResumeThread(thread.Get());
        return VEV_OK;
    });
    if (status == VEV_OK && !callback && onNotifyThread)
        _endthreadex(0);
    return status;
}

VEV_STATUS WINAPI VevSocketNotifyWindow(void* window, uint16_t message)
{
    VEV_SOCKET_NOTIFY block{.value = message, .window = window};
    return api::SocketCall(VEV_OP_NOTIFY_WINDOW, &block);
}
