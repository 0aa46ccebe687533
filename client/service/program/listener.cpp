#include "client/service/program/listener.h"

#include "client/service/program/message_filter.h"
#include "lib/wire/fields.h"
#include "orvex/rpc.h"
#include "orvex/setup.h"
#include "orvex/workstation.h"

namespace workstation {
namespace {

constexpr uint16_t kWellKnownPort = 3;

enum class Procedure : uint16_t {
    MessageToUser = 0,
    UserName = 1,
    Ignored = 4,
    ComputerText = 5,
    ComputerBlock = 6,
};

void PublishAddress(VEV_PORT address)
{
    const VEV_REG_VALUE table[] = {{"NetAddress", REG_BINARY, &address, sizeof address}, {}};
    RegistryConfigureKey(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Computer", table, TRUE);
}

void TakeMessage(wire::Reader& call, const VEV_PORT& sender)
{
    uint16_t kind = 0;
    uint8_t flags = 0;
    uint16_t length = 0;
    if (!call(kind, flags, length) || kind != 0)
        return;
    const wire::ByteView text = call.TakeBytes(std::min<size_t>(length, call.Remaining()));
    FilterMessage(flags, {reinterpret_cast<const char*>(text.data()), text.size()}, sender);
}

wire::Bytes Result(const auto& data)
{
    return wire::Encode(uint16_t{VEV_RPC_RESULT}, uint16_t{0}, data);
}

/// Returns the answer; empty when there is none.
wire::Bytes Serve(wire::ByteView datagram, const VEV_PORT& sender)
{
    constexpr size_t kComputerBlockSize = 28;
    wire::Reader call(datagram);
    Procedure procedure{};
    if (!call(wire::Unused{offsetof(VEV_RPC_HEADER, procedure)}, procedure))
        return {};

    base::FixedString<VEV_NAME_SIZE> text;
    switch (procedure) {
    case Procedure::MessageToUser:
        TakeMessage(call, sender);
        return {};
    case Procedure::Ignored:
        return {};
    case Procedure::UserName:
        VevGetUserName(text.data());
        return Result(text);
    // This client keeps no data about its computer.
    case Procedure::ComputerText:
        return Result(text);
    case Procedure::ComputerBlock:
        return Result(wire::Unused{kComputerBlockSize});
    }
    return wire::Encode(uint16_t{VEV_RPC_REJECTION}, uint16_t{0}, VEV_NO_SUCH_PROCEDURE);
}

} // namespace

VEV_STATUS Listener::Start()
{
    if (m_open)
        return ERROR_ACCESS_DENIED;
    VEV_PORT address;
    if (const VEV_STATUS status = VevOpenSocket(&m_socket, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL,
                                                &address, kWellKnownPort))
        return status;
    m_open = true;
    PublishAddress(address);
    if (base::StartThread([this] { Listen(); }))
        return VEV_OK;
    Close();
    return ERROR_NOT_ENOUGH_MEMORY;
}

void Listener::Stop()
{
    SetEvent(m_stopping.Get());
    Close();
}

void Listener::Close()
{
    if (m_open.exchange(false))
        VevCloseSocket(m_socket);
}

void Listener::Listen()
{
    constexpr size_t kUsualDatagram = 256;
    constexpr uint32_t kReceiveFlags = 4;
    constexpr DWORD kPauseAfterFailure = 5000;

    wire::Bytes buffer(kUsualDatagram);
    while (m_open) {
        VEV_SOCKET_REQ request{.socket = m_socket,
                               .data = buffer.data(),
                               .length = buffer.size(),
                               .flags = kReceiveFlags,
                               .timeout = VEV_WAIT_FOREVER};
        if (VevSocketReceive(&request) != VEV_OK)
            break;
        if (request.status == VEV_MESSAGE_TOO_LONG && request.count > buffer.size()) {
            // It stays queued, in the way of all that follow, until it is taken.
            buffer.resize(request.count);
        } else if (request.status != VEV_OK) {
            WaitForSingleObject(m_stopping.Get(), kPauseAfterFailure);
        } else {
            wire::Bytes answer = Serve({buffer.data(), std::min<size_t>(request.count, buffer.size())}, request.peer);
            if (!answer.empty())
                Answer(answer, request.peer);
        }
    }
    Close();
}

void Listener::Answer(wire::Bytes& answer, const VEV_PORT& caller) const
{
    constexpr uint32_t kAnswerFlags = 10;
    constexpr uint32_t kAnswerTicks = 75;
    VEV_SOCKET_REQ request{.socket = m_socket,
                           .data = answer.data(),
                           .length = answer.size(),
                           .flags = kAnswerFlags,
                           .peer = caller,
                           .timeout = kAnswerTicks,
                           .kind = VEV_DATAGRAM_DATA};
    VevSocketSend(&request);
}

} // namespace workstation
