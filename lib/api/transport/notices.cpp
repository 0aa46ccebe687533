// Socket notices, delivered to a callback or to a window.
#include "lib/api/transport/protocol_stack.h"
#include "platform/base/sync.h"

#include <process.h>

#include <atomic>

namespace {

/// The driver keeps using this block while notices are registered.
VEV_SOCKET_NOTIFY registration;

/// The thread that serves the current registration. An earlier one sees that it is not, and ends.
std::atomic<DWORD> notifyThread;

void DeliverNotices()
{
    const auto isCurrent = [] { return notifyThread == GetCurrentThreadId(); };
    for (uint32_t state = VEV_NOTIFY_FIRST_WAIT; isCurrent(); state = VEV_NOTIFY_NEXT_WAIT) {
        registration.state = state;
        registration.notice = 0;
        const Status status = api::SocketCall(VEV_OP_NOTIFY, &registration);
        const VEV_NOTIFY_CALLBACK callback = registration.callback;
        if (!callback || !isCurrent())
            return;
        registration.value = callback(registration.notice, status);
        if (status != VEV_OK && status != VEV_TIMED_OUT)
            return;
    }
}

} // namespace

VEV_STATUS WINAPI VevSocketNotify(VEV_NOTIFY_CALLBACK callback, uint32_t context, uint16_t initialValue)
{
    const bool onNotifyThread = notifyThread.exchange(0) == GetCurrentThreadId();
    registration = {.value = initialValue, .callback = callback, .context = context, .state = VEV_NOTIFY_REGISTER};
    if (const Status status = api::SocketCall(VEV_OP_NOTIFY, &registration))
        return status;
    if (!callback) {
        if (onNotifyThread)
            _endthreadex(0);
        return VEV_OK;
    }
    return Guarded([] {
        const base::KernelHandle thread = base::StartThread(DeliverNotices, CREATE_SUSPENDED);
        if (!thread)
            return VEV_NO_MEMORY;
        notifyThread = GetThreadId(thread.Get());
        ResumeThread(thread.Get());
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevSocketNotifyWindow(void* window, uint16_t message)
{
    VEV_SOCKET_NOTIFY block{.value = message, .window = window};
    return api::SocketCall(VEV_OP_NOTIFY_WINDOW, &block);
}
