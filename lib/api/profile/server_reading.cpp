// Running the commands that the login service streams when it interprets the profile itself.
#include "lib/api/login/login_procedures.h"
#include "lib/api/profile/run.h"
#include "lib/api/variables/variable_store.h"
#include "lib/wire/await_answer.h"
#include "lib/wire/port.h"
#include "orvex/convert.h"
#include "orvex/rpc.h"
#include "platform/base/scope_exit.h"

namespace api::profile {
namespace {

constexpr uint32_t kStreamStart = 2;

struct Stream {
    uint32_t socket;
    VEV_PORT service;
    std::string message;
};

/// The commands start programs, so only what comes from the service's server is taken.
Status ReceiveMessage(Stream& stream, uint32_t kind, Status otherKind)
{
    constexpr uint32_t kWaitTicks = 600;
    stream.message.resize(UINT16_MAX);
    VEV_SOCKET_REQ request;
    const auto receive = [&](uint32_t ticks) {
        request = {.socket = stream.socket,
                   .data = stream.message.data(),
                   .length = stream.message.size(),
                   .timeout = ticks,
                   .kind = VEV_DATAGRAM_DATA};
        const Status status = VevSocketReceive(&request);
        return status ? status : static_cast<Status>(request.status);
    };
    const auto isFromService = [&] { return wire::IsSameMachine(request.peer, stream.service); };
    if (const Status status = wire::AwaitAnswer(kWaitTicks, receive, isFromService))
        return status;
    stream.message.resize(request.count);
    return request.kind == kind ? VEV_OK : otherKind;
}

std::optional<std::string> TakeTerminated(std::string_view& rest)
{
    const size_t end = rest.find('\0');
    if (end == rest.npos)
        return std::nullopt;
    return std::string(std::exchange(rest, rest.substr(end + 1)).substr(0, end));
}

/// Each record is a code byte, the arguments and the context.
Status RunRecords(Run& run, std::string_view records)
{
    while (!records.empty() && !run.aborted) {
        const uint32_t code = std::min<uint32_t>(static_cast<uint8_t>(records[0]), VEV_CMD_UNKNOWN);
        records.remove_prefix(1);
        const auto arguments = TakeTerminated(records);
        const auto context = TakeTerminated(records);
        if (!context)
            return VEV_BAD_MESSAGE;
        if (const Command command{code, arguments->substr(0, kLongestArguments)}; run.Wants(command, *context))
            run.Count(Execute(run, command));
    }
    return VEV_OK;
}

Status RunStream(Run& run, Name user)
{
    Stream stream;
    VEV_PORT own;
    if (const Status status = GetVariable(VEV_VAR_DIRECTORY_PORT, stream.service))
        return status;
    stream.service = wire::WithNumber(stream.service, VEV_SERVICE_LOGIN);
    if (const Status status =
            VevOpenSocket(&stream.socket, VEV_FAMILY_NATIVE, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, &own, VEV_ANY_PORT))
        return status;
    const base::ScopeExit close([&] { VevCloseSocket(stream.socket); });

    VevConvLatin1ToAscii(user.data());
    Status status = StreamProfile(stream.service, user, own);
    if (status == VEV_OK)
        status = ReceiveMessage(stream, kStreamStart, VEV_PROFILE_NOT_STARTED);
    while (status == VEV_OK && !run.aborted) {
        status = ReceiveMessage(stream, VEV_DATAGRAM_DATA, VEV_PROFILE_BROKEN_OFF);
        if (status != VEV_OK || stream.message.empty())
            break;
        status = RunRecords(run, stream.message);
    }
    return status;
}

} // namespace

void InterpretAtServer(Run& run, const std::string& user)
{
    if (const Status status = RunStream(run, user))
        return run.FailReading(user, status);
    // The caller's filter is to hear of an empty profile too.
    if (!run.aborted)
        run.Wants({VEV_CMD_ENDUSE, user}, user.substr(user.find('@') + 1));
}

} // namespace api::profile
