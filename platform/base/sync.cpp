#include "platform/base/sync.h"

#include <process.h>

#include <cstdlib>
#include <exception>
#include <memory>

namespace base {
namespace {

using ThreadBody = std::function<void()>;

unsigned WINAPI RunThread(void* argument)
{
    try {
        const std::unique_ptr<ThreadBody> body(static_cast<ThreadBody*>(argument));
        (*body)();
        return 0;
    } catch (const std::exception& error) {
        OutputDebugStringA(error.what());
    } catch (...) {
    }
    return EXIT_FAILURE;
}

} // namespace

MutexHold::MutexHold(HANDLE mutex, DWORD milliseconds)
{
    const DWORD outcome = WaitForSingleObject(mutex, milliseconds);
    if (outcome == WAIT_OBJECT_0 || outcome == WAIT_ABANDONED)
        m_held.Reset(mutex);
}

SECURITY_ATTRIBUTES* OpenToEveryone()
{
    static SECURITY_DESCRIPTOR descriptor{.Revision = SECURITY_DESCRIPTOR_REVISION, .Control = SE_DACL_PRESENT};
    static SECURITY_ATTRIBUTES attributes{sizeof attributes, &descriptor, FALSE};
    return &attributes;
}

KernelHandle MakeManualEvent(bool signalled)
{
    return KernelHandle(CreateEventA(nullptr, TRUE, signalled, nullptr));
}

KernelHandle MakeAutoEvent(bool signalled)
{
    return KernelHandle(CreateEventA(nullptr, FALSE, signalled, nullptr));
}

KernelHandle StartThread(std::function<void()> body, DWORD flags, size_t stackSize)
{
    auto owned = std::make_unique<ThreadBody>(std::move(body));
    KernelHandle thread(
        reinterpret_cast<HANDLE>(_beginthreadex(nullptr, stackSize, RunThread, owned.get(), flags, nullptr)));
    if (thread)
        owned.release();
    return thread;
}

} // namespace base
