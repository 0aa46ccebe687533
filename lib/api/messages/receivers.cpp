// Receiving and sending network messages, through the workstation service's library.
#include "orvex/messages.h"
#include "platform/base/guarded.h"
#include "platform/base/late_call.h"
#include "platform/base/sync.h"

#include <atomic>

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

void Receive(const std::string& name, VEV_NETMSG_CALLBACK handler)
{
    const uint32_t result = CallServiceLibrary<decltype(VevPopmsgConnect)>("VevPopmsgConnect", name.c_str(), handler);
    Announce(result ? VEV_POPMSG_FAILED : VEV_POPMSG_ENDED, result);
}

} // namespace

uint32_t WINAPI VevRegisterPopMsgHandler(const char* name, VEV_NETMSG_CALLBACK handler)
{
    return base::Guarded<uint32_t>(ERROR_NOT_ENOUGH_MEMORY, [&] {
        const auto thread =
            base::StartThread(std::bind_front(Receive, std::string(OrDefault(name)), handler ? handler : AnnounceCopy));
        return thread ? ERROR_SUCCESS : GetLastError();
    });
}

VEV_STATUS WINAPI VevUnregisterPopMsgHandler(const char* name)
{
    CallServiceLibrary<decltype(VevPopmsgDisconnect)>("VevPopmsgDisconnect", OrDefault(name));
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
