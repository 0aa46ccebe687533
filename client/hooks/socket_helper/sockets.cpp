// What the helper keeps of each socket, and passes on to the driver.
#include "client/hooks/socket_helper/interface.h"

#include "client/hooks/socket_helper/mapping.h"
#include "client/hooks/transport_device.h"
#include "platform/base/guarded.h"
#include "platform/base/nt_device.h"
#include "platform/base/trace.h"

#include <algorithm>
#include <cstring>

namespace socket_helper {
namespace {

constexpr int32_t kNoTimeout = -1;

/// The sockets layer copies it as it is, also between processes.
struct Context {
    SocketKind kind;
    int32_t receiveBuffer = 8192;
    int32_t reserved[2] = {1, 0};
    int32_t sendTimeout = kNoTimeout;
    int32_t receiveTimeout = kNoTimeout;
    uint8_t flags[8] = {1};
};
constexpr int kContextSize = 40;
static_assert(sizeof(Context) == kContextSize);

/// `bytes` are those of a context.
int NewContext(const void* bytes, void* result)
{
    void* context = HeapAlloc(GetProcessHeap(), 0, kContextSize);
    if (!context)
        return WSAENOBUFS;
    std::memcpy(context, bytes, kContextSize);
    std::memcpy(result, &context, sizeof context);
    return 0;
}

int TellDriver(HANDLE device, uint32_t kind, int32_t value)
{
    return base::Guarded<int>(WSAENOBUFS, [&] {
        VEV_WSH_REQUEST request{kind, value};
        const NTSTATUS status = base::ControlDevice(device, VEV_WSH_CONTROL_CODE, &request, sizeof request);
        return NT_SUCCESS(status) ? 0 : WSAENOBUFS;
    });
}

int32_t InTicks(int32_t milliseconds)
{
    constexpr int32_t kTick = 200;
    if (milliseconds <= 0)
        return milliseconds == 0 ? kNoTimeout : milliseconds;
    return (milliseconds - 1) / kTick + 1;
}

int SetOption(Context& context, HANDLE device, int option, int32_t value)
{
    if (option == SO_RCVBUF) {
        context.receiveBuffer = value;
        return 0;
    }
    if (option != SO_SNDTIMEO && option != SO_RCVTIMEO)
        return WSAENOPROTOOPT;
    const bool isForSends = option == SO_SNDTIMEO;
    (isForSends ? context.sendTimeout : context.receiveTimeout) = value;
    return device ? TellDriver(device, isForSends ? VEV_WSH_SEND_TIMEOUT : VEV_WSH_RECEIVE_TIMEOUT, InTicks(value)) : 0;
}

int OnBind(const SocketKind& kind, HANDLE address)
{
    base::Trace("$WSHORX - Bind notification.\n");
    if (kind.type == kDatagram)
        return TellDriver(address, VEV_WSH_DATAGRAM_BOUND, kind.protocol == kReliableDatagramProtocol);
    return kind.type == kStream ? TellDriver(address, VEV_WSH_STREAM_BOUND, TRUE) : 0;
}

} // namespace
} // namespace socket_helper

using namespace socket_helper;

int WINAPI WSHOpenSocket(int* family, int* type, int* protocol, UNICODE_STRING* device, void** context, DWORD* events)
{
    if (!std::ranges::count(kMapping.sockets, SocketKind{*family, *type, *protocol}))
        return WSAEINVAL;
    if (*protocol == kUsualProtocol)
        *protocol = *type == kDatagram ? kDatagramProtocol : kConnectionProtocol;

    static wchar_t name[] = L"" VEV_TRANSPORT_DEVICE;
    *device = {sizeof name - sizeof(wchar_t), sizeof name, name};
    *events = kNotifyBind | kNotifyClose | kNotifyConnectError;
    const Context initial{{*family, *type, *protocol}};
    return NewContext(&initial, context);
}

int WINAPI WSHNotify(void* context, SOCKET, HANDLE address, HANDLE connection, DWORD event)
{
    base::Trace("$WSHORX - Notify event %d. AddressObj=%08X, ConnectObj=%08X\n", static_cast<int>(event),
                reinterpret_cast<uintptr_t>(address), reinterpret_cast<uintptr_t>(connection));
    if (event == kNotifyBind)
        return OnBind(static_cast<Context*>(context)->kind, address);
    if (event == kNotifyClose)
        HeapFree(GetProcessHeap(), 0, context);
    return 0;
}

int WINAPI WSHSetSocketInformation(void* context, SOCKET, HANDLE address, HANDLE connection, int level, int option,
                                   char* value, int length)
{
    if (level == kInternalLevel && option == kContextOption) {
        if (length < kContextSize)
            return WSAEINVAL;
        // The new context's address goes back in the place of its bytes.
        return context ? 0 : NewContext(value, value);
    }
    int32_t number;
    if (length < static_cast<int>(sizeof number))
        return WSAEFAULT;
    if (level != SOL_SOCKET)
        return 0;
    std::memcpy(&number, value, sizeof number);
    return SetOption(*static_cast<Context*>(context), connection ? connection : address, option, number);
}

int WINAPI WSHGetSocketInformation(void* given, SOCKET, HANDLE, HANDLE, int level, int option, char* value, int* length)
{
    const auto* context = static_cast<const Context*>(given);
    if (level == kInternalLevel && option == kContextOption) {
        if (value && *length < kContextSize)
            return WSAEFAULT;
        if (value)
            std::memcpy(value, context, kContextSize);
        *length = kContextSize;
        return 0;
    }
    if (level != SOL_SOCKET)
        return 0;
    if (*length < static_cast<int>(sizeof(int32_t)))
        return WSAEFAULT;
    std::memset(value, 0, *length);
    if (option == SO_SNDTIMEO || option == SO_RCVTIMEO) {
        *length = sizeof(int32_t);
        std::memcpy(value, option == SO_SNDTIMEO ? &context->sendTimeout : &context->receiveTimeout, *length);
    }
    return 0;
}
