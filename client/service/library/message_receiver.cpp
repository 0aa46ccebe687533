#include "client/service/library/local_port.h"
#include "orvex/workstation_service.h"
#include "platform/base/guarded.h"
#include "platform/base/strings.h"

namespace service {
namespace {

constexpr uint32_t kUnknownKind = 1;

/// Returns the server's answer when it gave one, else the status of the port.
uint32_t Connect(LocalPort& port, uint32_t operation, const char* name)
{
    VEV_NETMSG_CONNECT connect{operation};
    base::CopyText(connect.name, name ? name : VEV_NETMSG_DEFAULT_RECEIVER);
    const NTSTATUS status = port.Connect(VEV_NETMSG_PORT_NAME, std::as_writable_bytes(std::span(&connect, 1)));
    return status == base::kNtSuccess || status == base::kNtConnectionRefused ? connect.operation : status;
}

uint32_t Receive(const char* name, VEV_NETMSG_CALLBACK callback)
{
    LocalPort port;
    if (const uint32_t refusal = Connect(port, VEV_NETMSG_REGISTER, name))
        return refusal;
    for (PortMessage received;;) {
        if (const NTSTATUS status = port.Receive(received))
            return status;
        if (received.type == PortMessageType::PortClosed)
            return base::kNtPortDisconnected;

        auto message = DataOf<VEV_NETMSG>(received);
        if (message.kind != VEV_NETMSG_MESSAGE)
            return message.kind == VEV_NETMSG_QUIT ? 0 : kUnknownKind;
        // The text may come from another receiver, which need not have terminated it.
        std::end(message.body.text)[-1] = '\0';
        message.kind = callback(&message.body);
        if (port.Send(&message, sizeof message) != base::kNtSuccess)
            return 0;
    }
}

} // namespace
} // namespace service

uint32_t WINAPI VevPopmsgConnect(const char* name, VEV_NETMSG_CALLBACK callback)
{
    if (!callback)
        return base::kNtInvalidParameter;
    return base::Guarded<uint32_t>(base::kNtNoMemory, [&] { return service::Receive(name, callback); });
}

uint32_t WINAPI VevPopmsgDisconnect(const char* name)
{
    base::Guarded([&] {
        service::LocalPort port;
        service::Connect(port, VEV_NETMSG_UNREGISTER, name);
    });
    return 0;
}
