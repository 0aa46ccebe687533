// Receiving and sending network messages, through the workstation service's library.
#include "orvex/messages.h"
#include "platform/base/guarded.h"
#include "platform/base/immortal.h"
#include "platform/base/late_call.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"

#include <algorithm>
#include <atomic>
#include <list>
#include <mutex>

namespace {

constexpr int8_t kUsualMode = 2;

void Announce(WPARAM what, LPARAM detail)
{
    PostMessageA(HWND_BROADCAST, RegisterWindowMessageA(OXM_POPMSG_UPDATE), what, detail);
}

/// Windows read a message some time after it came, when the receive buffer may already hold the next.
uint32_t WINAPI AnnounceCopy(VEV_NETMSG_BODY* message)
{
    static VEV_NETMSG_BODY recent[32];
    static std::atomic<size_t> count;
    VEV_NETMSG_BODY& copy = recent[count++ % std::size(recent)] = *message;
    Announce(VEV_POPMSG_ARRIVED, reinterpret_cast<LPARAM>(&copy));
    return 0;
}

/// Returns the function's result, or the Windows error that kept it from being called.
template <typename Function, typename... Argument>
uint32_t CallServiceLibrary(const char* name, Argument... arguments)
{
    const base::LateCall<Function> call(VEV_SERVICE_LIBRARY, name);
    return call ? call(arguments...) : call.Error();
}

const char* OrDefault(const char* name)
{
    return name && *name ? name : VEV_NETMSG_DEFAULT_RECEIVER;
}

/// A receiver of this process, from its registration until its thread has left the service's library.
struct Receiver {
    std::string name;
    VEV_NETMSG_CALLBACK handler;
    DWORD thread;
    /// Only a message proves that the thread has reached the service.
    bool hasReceived = false;
};

struct Receivers {
    base::CriticalSection lock;
    std::list<Receiver> running;
};

base::Immortal<Receivers> g_receivers;

uint32_t WINAPI PassToHandler(VEV_NETMSG_BODY* message)
{
    std::unique_lock lock(g_receivers->lock);
    Receiver& receiver = *std::ranges::find(g_receivers->running, GetCurrentThreadId(), &Receiver::thread);
    receiver.hasReceived = true;
    lock.unlock();
    return receiver.handler(message);
}

void Receive(std::list<Receiver>::iterator receiver)
{
    const uint32_t result =
        CallServiceLibrary<decltype(VevPopmsgConnect)>("VevPopmsgConnect", receiver->name.c_str(), PassToHandler);
    Announce(result ? VEV_POPMSG_FAILED : VEV_POPMSG_ENDED, result);
    const std::scoped_lock lock(g_receivers->lock);
    g_receivers->running.erase(receiver);
}

uint32_t StartReceiver(const char* name, VEV_NETMSG_CALLBACK handler)
{
    std::list<Receiver> added{{name, handler}};
    const std::scoped_lock lock(g_receivers->lock);
    const base::KernelHandle thread = base::StartThread(std::bind_front(Receive, added.begin()), CREATE_SUSPENDED);
    if (!thread)
        return GetLastError();
    added.front().thread = GetThreadId(thread.Get());
    g_receivers->running.splice(g_receivers->running.end(), added);
    ResumeThread(thread.Get());
    return ERROR_SUCCESS;
}

enum class Progress {
    Ended,
    Connected,
    MaybeConnecting,
};

Progress ProgressOf(const char* name)
{
    const std::scoped_lock lock(g_receivers->lock);
    Progress progress = Progress::Ended;
    for (const Receiver& receiver : g_receivers->running) {
        if (base::EqualsNoCase(receiver.name, name))
            progress = std::max(progress, receiver.hasReceived ? Progress::Connected : Progress::MaybeConnecting);
    }
    return progress;
}

/// The service does not know a receiver whose thread is still on its way, so ask until that thread has ended.
void EndReceiver(const char* name)
{
    constexpr int kMostTries = 250;
    constexpr DWORD kPause = 20;
    for (int tries = 0; tries < kMostTries; ++tries) {
        const bool wasConnecting = ProgressOf(name) == Progress::MaybeConnecting;
        CallServiceLibrary<decltype(VevPopmsgDisconnect)>("VevPopmsgDisconnect", name);
        if (!wasConnecting)
            return;
        Sleep(kPause);
        if (ProgressOf(name) == Progress::Ended)
            return;
    }
}

} // namespace

uint32_t WINAPI VevRegisterPopMsgHandler(const char* name, VEV_NETMSG_CALLBACK handler)
{
    return base::Guarded<uint32_t>(ERROR_NOT_ENOUGH_MEMORY,
                                   [&] { return StartReceiver(OrDefault(name), handler ? handler : AnnounceCopy); });
}

VEV_STATUS WINAPI VevUnregisterPopMsgHandler(const char* name)
{
    EndReceiver(OrDefault(name));
    return VEV_OK;
}

VEV_STATUS WINAPI VevSendLocalMsgEx(const char* text, int8_t mode)
{
    CallServiceLibrary<decltype(SendLocalMsg)>("SendLocalMsg", text ? text : "", mode);
    return VEV_OK;
}

VEV_STATUS WINAPI VevSendLocalMsg(const char* text)
{
    return VevSendLocalMsgEx(text, kUsualMode);
}
