#include "lib/api/dvda/greeting.h"

#include "lib/wire/await_answer.h"
#include "lib/wire/port.h"
#include "orvex/messages.h"
#include "orvex/rpc.h"
#include "platform/base/scope_exit.h"

namespace api {
namespace {

constexpr rpc::Procedure kGreet{kDvdaQueries, 11, 75_ticks};
/// The one revision of the query service, as service location and the greeting name it.
constexpr uint32_t kServiceRevision = 100;
constexpr uint8_t kGreetingVersion = 1;

// What the protocol stack wants for a greeting
constexpr uint16_t kPortWord = 0x8000;
constexpr uint32_t kSendFlags = 0x08;
constexpr uint32_t kReceiveFlags = 0x04;
constexpr uint32_t kClosingDatagram = 3;

struct Probe {
    uint8_t kind = 12;
    uint8_t version = kGreetingVersion;
    Location location;
    Name name; ///< the user's; in the reply the service's
    base::FixedString<VEV_DVDA_LABEL_SIZE> label;
};
static_assert(sizeof(Probe) == 98);

VEV_PORT Broadcast(const VEV_PORT& own, uint8_t hops)
{
    wire::Address address = wire::AddressOf(own);
    address.network = wire::kEveryNetwork;
    address.subnetwork = wire::kEverySubnetwork;
    address.number = kDvdaGreetingPort;
    address.firstExtra = hops;
    return wire::PortAt(address);
}

/// No port, with the reason in its last two bytes.
VEV_PORT FailedPort(Status status)
{
    VEV_PORT port = wire::kNullPort;
    std::memcpy(std::end(port.bytes) - sizeof status, &status, sizeof status);
    return port;
}

Status Perform(decltype(VevSocketSend)* transfer, VEV_SOCKET_REQ& request, uint32_t flags, uint32_t timeout = 0)
{
    request.length = sizeof(Probe);
    request.flags = flags;
    request.timeout = timeout;
    const Status status = transfer(&request);
    return status ? status : static_cast<Status>(request.status);
}

Status GreetOverSocket(Greeting& greeting, Probe probe, uint32_t* keptSocket)
{
    uint32_t socket = 0;
    VEV_PORT own{};
    if (const Status status =
            VevOpenSocket(&socket, VEV_FAMILY_NATIVE, VEV_SOCKET_SEQUENCED, VEV_ANY_PROTOCOL, &own, kPortWord))
        return status;
    base::ScopeExit close([&] { VevCloseSocket(socket); });

    VEV_SOCKET_REQ request{};
    request.socket = socket;
    request.data = &probe;
    request.peer = greeting.search ? Broadcast(own, greeting.hops) : greeting.port;
    request.kind = VEV_DATAGRAM_DATA;
    if (const Status status = Perform(VevSocketSend, request, kSendFlags | (keptSocket ? VEV_SOCKET_DIRECTED : 0)))
        return status;
    const VEV_PORT greeted = request.peer;
    Status status = wire::AwaitAnswer(
        static_cast<uint32_t>(greeting.timeout),
        [&](uint32_t ticks) { return Perform(VevSocketReceive, request, kReceiveFlags, ticks); },
        [&] { return wire::CanAnswer(request.peer, greeted); });
    if (status == VEV_OK && request.count < sizeof probe)
        status = VEV_BAD_MESSAGE;
    if (status != VEV_OK) {
        greeting.port = FailedPort(status);
        return status;
    }

    greeting.port = request.peer;
    greeting.label = probe.label.View();
    greeting.name = probe.name.View();
    greeting.replyWord = request.hops;
    if (keptSocket) {
        *keptSocket = socket;
        close.Dismiss();
    } else {
        request.kind = kClosingDatagram;
        Perform(VevSocketSend, request, kSendFlags);
    }
    return VEV_OK;
}

Status GreetByCall(Greeting& greeting, const Probe& probe, const VEV_NONCE& nonce)
{
    if (greeting.search) {
        if (const Status status = VevFindSvc(VEV_SERVICE_DVDA, &greeting.port, 1, 1, kServiceRevision, kServiceRevision,
                                             sizeof probe, &probe, 0, nullptr, 0, nullptr, 0, nullptr))
            return status;
    }
    constexpr wire::Unused kUnusedWord{4};
    return rpc::Call(greeting.port, kGreet,
                     rpc::In(nonce, probe.name, kUnusedWord, kServiceRevision, kServiceRevision, probe.location,
                             kGreetingVersion, greeting.replyWord, greeting.label, greeting.name, kUnusedWord),
                     rpc::Out(greeting.replyWord, greeting.label, greeting.name, kUnusedWord));
}

} // namespace

bool PrefersNativeProtocol()
{
    return VevGetProtocolPref() == VEV_PROTOCOL_NATIVE;
}

Status Greet(Greeting& greeting, uint32_t* keptSocket)
{
    VEV_NONCE nonce{};
    if (const Status status = VevGetNonce(&nonce))
        return status;
    const bool native = PrefersNativeProtocol();
    if (native && !VevIsClientRunning(0))
        return VEV_CLIENT_NOT_RUNNING;

    Probe probe{.location = WorkstationLocation(), .name = {}, .label = greeting.label};
    if (const Status status = ReadUserName(probe.name))
        return status;
    return native ? GreetOverSocket(greeting, probe, keptSocket) : GreetByCall(greeting, probe, nonce);
}

} // namespace api

VEV_STATUS WINAPI VevOpenDvdaSocket(VEV_PORT* service, int search, char label[VEV_DVDA_LABEL_SIZE],
                                    char name[VEV_NAME_SIZE], uint32_t timeout, uint8_t hops, uint32_t* socket,
                                    uint32_t* replyWord)
{
    if (!service || !label || !name || !socket)
        return VEV_BAD_ARGUMENT;
    api::Greeting greeting;
    greeting.search = search != 0;
    greeting.timeout = static_cast<Ticks>(timeout);
    greeting.hops = hops;
    greeting.port = *service;
    greeting.label = base::TextIn({label, VEV_DVDA_LABEL_SIZE});

    *socket = 0;
    Status status = api::Greet(greeting);
    if (status == VEV_OK) {
        greeting.search = false;
        status = api::Greet(greeting, socket);
    }
    *service = greeting.port;
    if (status == VEV_OK) {
        base::CopyText({label, VEV_DVDA_LABEL_SIZE}, greeting.label);
        base::CopyText({name, VEV_NAME_SIZE}, greeting.name);
        api::GiveValue(greeting.replyWord, replyWord);
    }
    return status;
}
