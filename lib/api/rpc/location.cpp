// Finding services by broadcast.
#include "lib/api/rpc/location.h"

#include "lib/api/rpc/socket_layer.h"
#include "lib/wire/await_answer.h"
#include "lib/wire/port.h"
#include "platform/base/scope_exit.h"

#include <atomic>

namespace api {
namespace {

constexpr int kTries = 3;
constexpr uint32_t kUsualWaitTicks = 15;
constexpr uint32_t kPatientWaitTicks = 20;
constexpr uint16_t kIpQuery = 11;

std::atomic<uint32_t> answerWait = kUsualWaitTicks;

struct Search {
    uint16_t queryKind;
    uint16_t type;
    uint8_t firstScope;
    uint8_t secondScope;
    uint32_t lowest;
    uint32_t highest;
    std::array<wire::Raw<const void>, kSelectorCount> selectors;
    uint32_t socketKind;
};

wire::Bytes EncodeQuery(const Search& search)
{
    wire::Writer query;
    if (search.socketKind == VEV_SOCKET_KIND_IP && search.type != VEV_SERVICE_DIRECTORY)
        query(kIpQuery, search.type);
    else
        query(search.queryKind, kLocationVersion);
    query(wire::As<uint16_t>(search.lowest), wire::As<uint16_t>(search.highest), wire::Unused{2}, search.lowest,
          search.highest);
    for (const auto& selector : search.selectors) {
        const uint8_t length = selector.bytes ? std::min<size_t>(selector.size, UINT8_MAX) : 0;
        query(length, wire::Raw(selector.bytes, length));
    }
    return std::move(query.Written());
}

Status Broadcast(const Search& search, uint32_t socket)
{
    // Over IP the workstation knows no address to broadcast to.
    if (search.socketKind != VEV_FAMILY_NATIVE)
        return VEV_OK;
    wire::Bytes query = EncodeQuery(search);
    VEV_SOCKET_REQ request{.socket = socket,
                           .data = query.data(),
                           .length = query.size(),
                           .peer = wire::PortAt({.network = wire::kEveryNetwork,
                                                 .subnetwork = wire::kEverySubnetwork,
                                                 .number = static_cast<uint16_t>(search.type & wire::kPortNumberMask),
                                                 .firstExtra = search.firstScope,
                                                 .secondExtra = search.secondScope}),
                           .kind = VEV_DATAGRAM_DATA};
    return Send(search.socketKind, VEV_SOCKET_DATAGRAM, request);
}

Status CollectAnswers(uint32_t socketKind, uint32_t socket, std::span<VEV_FOUND_SERVICE> found, int32_t& count)
{
    // Room for more than an answer: a stray datagram that did not fit would stay queued in front of the answers.
    wire::Bytes datagram(UINT16_MAX);
    while (static_cast<size_t>(count) < found.size()) {
        VEV_SOCKET_REQ request{
            .socket = socket, .data = datagram.data(), .length = datagram.size(), .kind = VEV_DATAGRAM_DATA};
        const auto receive = [&](uint32_t ticks) {
            request.timeout = ticks;
            return Receive(socketKind, VEV_SOCKET_DATAGRAM, request);
        };
        const auto isAnswer = [&] { return request.count == kShortAnswerSize || request.count == kLongAnswerSize; };
        if (const Status status = wire::AwaitAnswer(answerWait, receive, isAnswer))
            return status == VEV_TIMED_OUT ? VEV_OK : status;

        uint16_t kind, shortRevision;
        uint32_t longRevision;
        wire::Reader{datagram}(kind, wire::Unused{2}, shortRevision, wire::Unused{sizeof(VEV_PORT)}, longRevision);
        if (kind != kLocationAnswer)
            break;
        found[count++] = {request.count == kLongAnswerSize ? longRevision : shortRevision, request.peer};
    }
    return VEV_OK;
}

Status Run(const Search& search, std::span<VEV_FOUND_SERVICE> found, int32_t& count)
{
    if (search.queryKind == VEV_QUERY_PATIENT)
        answerWait = kPatientWaitTicks;
    count = 0;
    uint32_t socket;
    if (const Status status =
            RpcOpenSocket(&socket, search.socketKind, VEV_SOCKET_DATAGRAM, VEV_ANY_PROTOCOL, nullptr, VEV_ANY_PORT))
        return status;
    const base::ScopeExit close([&] { RpcCloseSocket(socket, search.socketKind, VEV_SOCKET_DATAGRAM); });

    for (int attempt = 0; attempt < kTries && count == 0 && !found.empty(); ++attempt) {
        if (const Status status = Broadcast(search, socket))
            return status;
        if (const Status status = CollectAnswers(search.socketKind, socket, found, count)) {
            count = 0;
            if (status == VEV_INTERRUPTED)
                return status;
        }
    }
    return count > 0 ? VEV_OK : VEV_TIMED_OUT;
}

} // namespace
} // namespace api

VEV_STATUS WINAPI VevFindServices(uint16_t queryKind, uint16_t type, uint8_t firstScope, uint8_t secondScope,
                                  uint32_t lowest, uint32_t highest, uint16_t length1, const void* selector1,
                                  uint16_t length2, const void* selector2, uint16_t length3, const void* selector3,
                                  uint16_t length4, const void* selector4, int32_t* count, VEV_FOUND_SERVICE* found,
                                  uint32_t socketKind)
{
    if (!count || !found)
        return VEV_BAD_ARGUMENT;
    const api::Search search{
        .queryKind = queryKind,
        .type = type,
        .firstScope = firstScope,
        .secondScope = secondScope,
        .lowest = lowest,
        .highest = highest,
        .selectors = {{{selector1, length1}, {selector2, length2}, {selector3, length3}, {selector4, length4}}},
        .socketKind = socketKind};
    return Guarded([&] { return api::Run(search, std::span(found, std::max(*count, 0)), *count); });
}

VEV_STATUS WINAPI FindRevs(uint16_t type, uint8_t firstScope, uint8_t secondScope, uint32_t lowest, uint32_t highest,
                           uint16_t length1, const void* selector1, uint16_t length2, const void* selector2,
                           uint16_t length3, const void* selector3, uint16_t length4, const void* selector4,
                           int32_t* count, VEV_FOUND_SERVICE* found)
{
    const uint16_t available = VevGetProtocolAvail();
    const bool overIp = available == VEV_PROTOCOL_IP || (available == (VEV_PROTOCOL_IP | VEV_PROTOCOL_NATIVE) &&
                                                         VevGetProtocolPref() == VEV_PROTOCOL_IP);
    return VevFindServices(VEV_QUERY_USUAL, type, firstScope, secondScope, lowest, highest, length1, selector1, length2,
                           selector2, length3, selector3, length4, selector4, count, found,
                           overIp ? VEV_SOCKET_KIND_IP : VEV_FAMILY_NATIVE);
}

VEV_STATUS WINAPI VevFindSvcMP(uint16_t type, uint32_t socketKind, VEV_PORT* port, uint8_t firstScope,
                               uint8_t secondScope, uint32_t lowest, uint32_t highest, uint16_t length1,
                               const void* selector1, uint16_t length2, const void* selector2, uint16_t length3,
                               const void* selector3, uint16_t length4, const void* selector4)
{
    int32_t count = 1;
    VEV_FOUND_SERVICE found;
    const Status status =
        VevFindServices(VEV_QUERY_USUAL, type, firstScope, secondScope, lowest, highest, length1, selector1, length2,
                        selector2, length3, selector3, length4, selector4, &count, &found, socketKind);
    return status ? status : VevCopyPort(&found.port, port);
}

VEV_STATUS WINAPI VevFindSvc(uint16_t type, VEV_PORT* port, uint8_t firstScope, uint8_t secondScope, uint32_t lowest,
                             uint32_t highest, uint16_t length1, const void* selector1, uint16_t length2,
                             const void* selector2, uint16_t length3, const void* selector3, uint16_t length4,
                             const void* selector4)
{
    const uint32_t socketKind = VevGetProtocolPref() == VEV_PROTOCOL_IP ? VEV_SOCKET_KIND_IP : VEV_FAMILY_NATIVE;
    return VevFindSvcMP(type, socketKind, port, firstScope, secondScope, lowest, highest, length1, selector1, length2,
                        selector2, length3, selector3, length4, selector4);
}

VEV_STATUS WINAPI VevEasyFindSvc(uint16_t type, VEV_PORT* port)
{
    if (!port)
        return VEV_BAD_ARGUMENT;
    const Status status = api::FindService(type, *port, 1, 6, 50000);
    return status == VEV_OK || status == VEV_INTERRUPTED ? status : api::FindService(type, *port, 1, 4, 30000);
}
