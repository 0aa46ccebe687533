#include "lab/server/faults.h"

#include "lab/shared/hex.h"
#include "orvex/rpc.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace lab {
namespace {

constexpr size_t kCallsKept = 5000;

const ServiceRegistration<Faults> kRegistration;

const std::map<std::string, FaultKind> kKinds{
    {"fail", FaultKind::Fail},       {"transport", FaultKind::Transport},
    {"ignore", FaultKind::Ignore},   {"lose-session", FaultKind::LoseSession},
    {"late", FaultKind::Late},       {"cut", FaultKind::Cut},
    {"shorten", FaultKind::Shorten}, {"garble", FaultKind::Garble},
    {"replace", FaultKind::Replace}, {"forge", FaultKind::Forge},
};

/// Counts, lengths and kinds lead most replies and do the most harm, so the front and extreme values come up often.
void Garble(Bytes& reply, uint32_t seed)
{
    if (reply.size() <= VEV_RPC_REPLY_HEADER_SIZE || reply[1] != VEV_RPC_RESULT)
        return;
    const auto next = [&] { return (seed = seed * 1664525 + 1013904223) >> 8; };
    const auto fields = std::span(reply).subspan(VEV_RPC_REPLY_HEADER_SIZE);
    for (uint32_t changes = 1 + next() % 4; changes > 0; --changes) {
        const size_t reach = next() % 2 ? fields.size() : std::min<size_t>(fields.size(), 16);
        const uint8_t values[] = {0x00, 0x01, 0x7F, 0xFF, static_cast<uint8_t>(next())};
        const uint8_t value = values[next() % std::size(values)];
        fields[next() % reach] = value;
    }
}

} // namespace

Faults::Faults(Network& network)
{
    network.OnCommand("faults.order", [this](const auto& words) { return AddOrder(words), ""; });
    network.OnCommand("faults.clear", [this](const auto&) { return m_orders.clear(), ""; });
    network.OnCommand("requests.list", [this](const auto&) { return ListReceived(); });
    network.OnCommand("requests.clear", [this](const auto&) { return m_received.clear(), ""; });
}

Fault Faults::Receive(const Call& call)
{
    const uint16_t interfaceId = call.interfaceId ? call.interfaceId : VEV_RPC_STATUS_INTERFACE;
    if (m_received.size() == kCallsKept)
        m_received.pop_front();
    m_received.push_back(
        {call.server.name, call.port, interfaceId, call.version, call.procedure, Decoder(call.in).Rest()});

    for (Order& order : m_orders) {
        const bool concernsAll = order.interfaceId == UINT16_MAX;
        const bool concernsCall = order.interfaceId == interfaceId && order.procedure == call.procedure;
        if (!(concernsAll || concernsCall) || order.times == 0)
            continue;
        if (order.skip == 0) {
            --order.times;
            return order.fault;
        }
        --order.skip;
    }
    return {};
}

void Faults::Answer(const Fault& fault, Bytes& reply)
{
    m_received.back().replyLength = reply.size();
    const size_t bounded = std::min<size_t>(fault.value, reply.size());
    if (fault.kind == FaultKind::Cut)
        reply.resize(bounded);
    else if (fault.kind == FaultKind::Shorten)
        reply.resize(reply.size() - bounded);
    else if (fault.kind == FaultKind::Garble)
        Garble(reply, fault.value);
    else if (fault.kind == FaultKind::Replace)
        reply = fault.bytes;
}

/// The words are: interface, procedure, calls to skip, calls to affect, kind, value.
void Faults::AddOrder(const Network::Words& words)
{
    Fault fault{kKinds.at(words.at(4))};
    if (fault.kind == FaultKind::Replace || fault.kind == FaultKind::Forge)
        fault.bytes = FromHex(words.at(5));
    else
        fault.value = ToNumber(words.at(5));
    m_orders.push_back({static_cast<uint16_t>(ToNumber(words[0])), static_cast<uint16_t>(ToNumber(words[1])),
                        ToNumber(words[2]), ToNumber(words[3]), fault});
}

std::string Faults::ListReceived() const
{
    constexpr char kDigits[] = "0123456789abcdef";
    std::string list;
    for (const Received& call : m_received) {
        list += base::Format("%s\t%u\t%u\t%u\t%u\t%u\t", call.server.c_str(), call.port, call.interfaceId, call.version,
                             call.procedure, call.replyLength);
        for (const uint8_t byte : call.body)
            list.append({kDigits[byte >> 4], kDigits[byte & 0xF]});
        list += '\n';
    }
    return list;
}

} // namespace lab
