#include "lib/nsm/alerts/alert_service.h"

#include "lib/nsm/query.h"

namespace wire {

void Fields(auto& io, Record<VEV_ALERT_RECEIVER> auto& receiver)
{
    io(receiver.key, receiver.port, receiver.text, receiver.name, receiver.kind);
}

} // namespace wire

namespace nsm {
namespace {

constexpr rpc::Procedure kCancelReceiver{kAlertService, 3, 75_ticks};
constexpr rpc::Procedure kListReceivers{kAlertService, 5, 75_ticks};
constexpr rpc::Procedure kReadLog{kAlertService, 6, 75_ticks};
constexpr rpc::Procedure kRegisterReceiver{kAlertService, 102, 75_ticks};

/// Clears the one of port and name that the receiver's kind does not use.
void KeepOneAddress(VEV_ALERT_RECEIVER& receiver)
{
    if (receiver.kind == VEV_ALERT_TO_PORT)
        std::ranges::fill(receiver.name, '\0');
    else
        receiver.port = {};
}

Status RunAlertQuery(const uint32_t* level, QueryArguments arguments, Reading read)
{
    uint32_t onlyLevel = level ? *level : 0;
    arguments.level = &onlyLevel;
    return RunServerQuery(arguments, VEV_ALERT_LEVEL, read);
}

Status SendReceiver(const uint32_t* level, const VEV_NSM_SERVER* server, const VEV_ALERT_RECEIVER* receiver,
                    const rpc::Procedure& procedure)
{
    uint16_t noAnswer = 0;
    return RunAlertQuery(level, {.server = server, .selector = receiver, .needed = &noAnswer}, [&](Query& query) {
        if (receiver->kind < VEV_ALERT_TO_PORT || receiver->kind > VEV_ALERT_TO_OTHER_NAME)
            return VEV_ALERT_BAD_RECEIVER;
        VEV_ALERT_RECEIVER sent = *receiver;
        sent.text[0] = '\0';
        if (procedure.number == kCancelReceiver.number)
            KeepOneAddress(sent);
        return query.Ask(procedure, rpc::In(sent), rpc::Out());
    });
}

Status ListReceivers(Query& query, const VEV_ALERT_KEY& key)
{
    std::vector<VEV_ALERT_RECEIVER> receivers;
    if (const Status status =
            query.Ask(kListReceivers, rpc::In(key, query.cursor), rpc::Out(query.nextCursor, wire::List(receivers))))
        return status;
    std::ranges::for_each(receivers, KeepOneAddress);
    return query.answer.GiveList(receivers);
}

/// Returns the size of the whole records, which is less than the block's when that ends inside a record.
size_t CopyWholeRecords(wire::ByteView block, const Answer& answer)
{
    wire::Reader reader(block);
    size_t copied = 0;
    while (reader.Remaining() > 0) {
        const auto length = reader.Read<uint16_t>();
        const wire::ByteView record = reader.TakeBytes(length);
        if (!reader.Ok())
            break;
        answer.Write(copied, length);
        answer.WriteBytes(copied + sizeof length, record.data(), length);
        copied += sizeof length + length;
    }
    return copied;
}

Status ReadLog(Query& query, uint8_t log)
{
    constexpr int kLogShift = 24;
    const uint32_t position = query.cursor ? query.cursor : uint32_t{log} << kLogShift;
    wire::Bytes block;
    if (const Status status = query.Ask(kReadLog, rpc::In(position), rpc::Out(query.nextCursor, wire::List(block))))
        return status;
    if (const Status status = query.answer.Need(block.size()))
        return status;

    const size_t copied = CopyWholeRecords(block, query.answer);
    if (block.empty())
        query.nextCursor = query.cursor;
    else if (query.nextCursor != 0)
        query.nextCursor -= block.size() - copied; // so that the next call starts with the cut record
    return query.answer.Need(copied);
}

} // namespace
} // namespace nsm

VEV_STATUS WINAPI VevRegisterAlertReceive(const uint32_t* level, const VEV_NSM_SERVER* server,
                                          const VEV_ALERT_RECEIVER* receiver)
{
    return nsm::SendReceiver(level, server, receiver, nsm::kRegisterReceiver);
}

VEV_STATUS WINAPI VevCancelAlertReceive(const uint32_t* level, const VEV_NSM_SERVER* server,
                                        const VEV_ALERT_RECEIVER* receiver)
{
    return nsm::SendReceiver(level, server, receiver, nsm::kCancelReceiver);
}

VEV_STATUS WINAPI VevGetAlertReg(const uint32_t* level, const VEV_NSM_SERVER* server, const VEV_ALERT_KEY* key,
                                 void* buffer, uint16_t size, uint16_t* needed, uint32_t* cursor)
{
    return nsm::RunAlertQuery(level, {nullptr, server, key, buffer, size, needed, cursor},
                              [&](nsm::Query& query) { return nsm::ListReceivers(query, *key); });
}

VEV_STATUS WINAPI VevGetAlertLog(const uint32_t* level, const VEV_NSM_SERVER* server, void* buffer, uint16_t size,
                                 uint16_t* needed, uint32_t* position, uint8_t log)
{
    return nsm::RunAlertQuery(level, {nullptr, server, &log, buffer, size, needed, position},
                              [&](nsm::Query& query) { return nsm::ReadLog(query, log); });
}
