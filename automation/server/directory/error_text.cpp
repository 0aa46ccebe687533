#include "automation/server/directory/error_text.h"

#include "automation/server/application.h"
#include "automation/server/directory/names.h"
#include "lib/wire/codec.h"
#include "lib/wire/port.h"
#include "orvex/convert.h"
#include "orvex/sockets.h"
#include "orvex/texts.h"
#include "orvex/workstation.h"
#include "platform/base/scope_exit.h"

namespace ole {
namespace {

constexpr uint16_t kFirstTransientPort = 512;
constexpr uint16_t kAgentPort = 7;

// The agent is older than the toolkit's remote calls: it has no interface number, and its replies carry no status.
constexpr uint16_t kAgentVersion = 1;
constexpr uint16_t kErrorTextProcedure = 200;
constexpr uint16_t kSuccessReply = 2;
constexpr uint32_t kReplyTicks = 300;
constexpr size_t kLargestReply = 512;
constexpr size_t kLongestText = 64;

std::optional<wire::Bytes> Exchange(const VEV_PORT& peer, wire::Bytes message)
{
    uint32_t socket = 0;
    VEV_PORT local = wire::kNullPort;
    if (VevOpenSocket(&socket, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, &local, VEV_ANY_PORT))
        return std::nullopt;
    const base::ScopeExit close([socket] { VevCloseSocket(socket); });

    VEV_SOCKET_REQ request{.socket = socket,
                           .data = message.data(),
                           .length = message.size(),
                           .flags = VEV_SOCKET_DIRECTED,
                           .peer = peer,
                           .timeout = kReplyTicks,
                           .kind = VEV_DATAGRAM_DATA};
    if (VevSocketSend(&request) || request.status)
        return std::nullopt;

    wire::Bytes reply(kLargestReply);
    request.data = reply.data();
    request.length = reply.size();
    if (VevSocketReceive(&request) || request.status)
        return std::nullopt;
    reply.resize(std::min<size_t>(request.count, reply.size()));
    return reply;
}

std::optional<std::string> RequestErrorText(const VEV_PORT& agent, Status status)
{
    base::FixedString<VEV_LOCATION_SIZE> location;
    VevGetIntlLoc(location.data());
    const uint8_t callHeader[8] = {};
    const auto reply = Exchange(agent, wire::Encode(callHeader, kAgentVersion, kErrorTextProcedure, status, location));
    if (!reply)
        return std::nullopt;

    wire::Reader reader(*reply);
    uint16_t type = 0, transaction = 0;
    base::FixedString<kLongestText + 1> text;
    if (!reader(type, transaction, text) || type != kSuccessReply)
        return std::nullopt;
    return location == "JPN" ? Converted(text, VevConvLatin1ToPcm) : text.c_str();
}

std::optional<std::string> AskServer(Status status)
{
    VEV_PORT port;
    if (VevGetDriveZPort(&port))
        return std::nullopt;
    base::FixedString<VEV_ERROR_TEXT_SIZE> text;
    if (VevGetErrorText(&port, status, text.data()) == VEV_OK)
        return text.c_str();
    if (wire::AddressOf(port).number >= kFirstTransientPort)
        return std::nullopt;
    return RequestErrorText(wire::WithNumber(port, kAgentPort), status);
}

} // namespace

std::string FormatErrorText(int32_t status)
{
    const auto text = status == static_cast<Status>(status) ? AskServer(status) : std::nullopt;
    return text ? *text : App().Text(IDS_UNKNOWN_ERROR, {std::to_string(status)});
}

} // namespace ole
