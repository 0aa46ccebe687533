#include "tests/api/core/peer/peer.h"

#include "lib/wire/fields.h"
#include "lib/wire/port.h"
#include "orvex/orvex.h"

#include <cstdlib>
#include <optional>

namespace {

int Ping()
{
    char text[] = "ping";
    VEV_SOCKET_REQ request{.data = text, .length = 4, .flags = VEV_SOCKET_DIRECTED, .kind = VEV_DATAGRAM_DATA};
    VevOpenSocket(&request.socket, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, &request.peer, 301);
    request.peer = wire::WithNumber(request.peer, peer::kPingPort);
    return VevSocketSend(&request) | request.status;
}

std::optional<wire::Bytes> Answer(uint32_t index, wire::ByteView fields)
{
    constexpr uint32_t kOlderVersion = 256;
    if (index == peer::kEcho)
        return wire::Bytes(fields.begin(), fields.end());
    if (index == peer::kLargeReply)
        return wire::Bytes(peer::kLargeReplySize, 'x');
    if (index != kOlderVersion + VEV_RPC_CONTROL_PROCEDURE)
        return std::nullopt;
    VEV_RPC_CONTROL control{};
    wire::Reader{fields}(control.type, control.ticks);
    s_NetrpcStats(0, &control, &control);
    return wire::Encode(control.type, control.ticks);
}

void Dispatch(VEV_SOCKET_REQ* request, uint32_t index, VEV_PORT*, uint8_t* buffer, VEV_PARSED_CALL* call)
{
    // Lets other calls pile up behind this one.
    VevDelayTask(0);
    const auto answer = Answer(index, wire::ByteView(buffer, request->count).subspan(call->dataOffset));
    if (!answer)
        return VevFinishUpDg(request, VevReject(buffer, VEV_NO_SUCH_PROCEDURE), buffer, false);
    VEV_STATUS status = VEV_OK;
    const uint16_t header =
        VevGuaranteeBuf(&buffer, &status, VEV_RPC_REPLY_HEADER_SIZE + answer->size(), request->length);
    std::ranges::copy(*answer, buffer + header);
    VevFinishUpDg(request, header + answer->size(), buffer, false);
}

void WINAPI IgnoreError(VEV_STATUS, const VEV_PORT*) {}
void WINAPI Initialise() {}

void Serve(uint16_t mode)
{
    const VEV_TASKER_FUNCTIONS functions{Dispatch, IgnoreError, Initialise};
    VevInitTaskingEx(mode);
    VevRegisterTaskerFunctions(1, 2, 1, &functions);
    VevConfigDaemon(0, 2, 1);
    VEV_PORT port;
    VevInitDaemon(peer::kDaemonPort, &port);
    VevBecomeDaemon(0, 0);
}

} // namespace

int main(int count, char** arguments)
{
    const std::string_view role = count > 1 ? arguments[1] : "";
    if (role == "ping")
        return Ping();
    if (char name[VEV_NAME_SIZE]; role == "name")
        return VevGetUserName(name) != VEV_OK || std::string_view(name) != arguments[2];
    if (role == "daemon")
        Serve(std::atoi(arguments[2]));
    return EXIT_FAILURE;
}
