#include "orvex/history.h"

#include "lib/nsm/agents.h"
#include "lib/nsm/history/linked_answer.h"
#include "lib/nsm/values.h"
#include "orvex/workstation.h"

namespace nsm {
namespace {

constexpr rpc::Interface kHistoryService{43};

constexpr rpc::Procedure kListTables{kHistoryService, 0, 75_ticks};
constexpr rpc::Procedure kReadSamples{kHistoryService, 1, 75_ticks};
constexpr rpc::Procedure kDescribeTable{kHistoryService, 2, 75_ticks};

constexpr size_t kSampleNameSize = 256;

void ReadCounted(wire::Reader& reader, size_t elementSize, wire::Bytes& value)
{
    const uint32_t count = AppendNumber(reader, sizeof count, value);
    for (uint32_t i = 0; i < count && reader.Ok(); ++i)
        AppendNumber(reader, elementSize, value);
}

/// False for an unknown type, after which the rest of the block cannot be read.
bool ReadSampleValue(wire::Reader& reader, uint32_t type, wire::Bytes& value)
{
    switch (type) {
    case VEV_HCS_INTEGER:
    case VEV_HCS_COUNTER:
    case VEV_HCS_GAUGE:
    case VEV_HCS_TICKS:
        AppendNumber(reader, sizeof(uint32_t), value);
        return true;
    case VEV_HCS_BYTES:
    case VEV_HCS_ADDRESS:
    case VEV_HCS_OPAQUE:
        ReadCounted(reader, 1, value);
        return true;
    case VEV_HCS_IDENTIFIER:
        ReadCounted(reader, sizeof(uint32_t), value);
        return true;
    default:
        return type == VEV_HCS_NOTHING;
    }
}

struct Sample {
    VEV_HCS_SAMPLE head;
    std::string name;
    wire::Bytes value;
};

Status ReadSample(wire::Reader& reader, Sample& sample)
{
    uint32_t type = 0;
    uint32_t length = 0;
    reader(sample.head.timeOrIndex, wire::Text(sample.name, kSampleNameSize), type, length);
    const bool known = ReadSampleValue(reader, type, sample.value);
    if (!reader.Ok())
        return VEV_BAD_MESSAGE;
    if (!known)
        return VEV_HCS_UNKNOWN_TYPE;
    if (length > UINT16_MAX)
        return VEV_HCS_BUFFER_FULL;
    sample.head.type = type;
    sample.head.length = type == VEV_HCS_NOTHING ? 0 : length;
    // Callers read as many bytes as the sample announces.
    sample.value.resize(std::max<size_t>(sample.value.size(), sample.head.length));
    return VEV_OK;
}

Status GiveSamples(const Answer& answer, std::string_view table, wire::ByteView block)
{
    VEV_HCS_HISTORY history{};
    base::CopyText(history.table, table);
    answer.Write(0, history);

    LinkedAnswer layout(answer, sizeof history);
    size_t link = offsetof(VEV_HCS_HISTORY, first);
    for (wire::Reader reader(block); reader.Remaining() > 0;) {
        Sample sample{};
        if (const Status status = ReadSample(reader, sample))
            return status;
        const size_t offset = layout.Chain<VEV_HCS_SAMPLE>(link);
        sample.head.name = layout.AddText(sample.name);
        sample.head.value = layout.AddBytes(sample.value);
        if (!answer.Holds(layout.Size()))
            return VEV_HCS_BUFFER_FULL;
        answer.Write(offset, sample.head);
        answer.Write(offsetof(VEV_HCS_HISTORY, count), ++history.count);
    }
    return answer.Need(layout.Size());
}

Status ReadHistory(const char* service, const VEV_HCS_SELECTOR& selector, const Answer& answer,
                   VEV_HCS_POSITION& position)
{
    if (!answer.Holds(VEV_HCS_MIN_BUFFER))
        return answer.Need(VEV_HCS_MIN_BUFFER);
    VEV_PORT port;
    if (const Status status = FindService(service, port))
        return status;
    VEV_NONCE nonce;
    if (const Status status = VevGetNonce(&nonce))
        return status;

    uint32_t next = position.position;
    base::FixedString<VEV_HCS_POSITION_TEXT_SIZE> nextText = position.text;
    wire::Bytes block;
    if (const Status status =
            rpc::Call(port, kReadSamples,
                      rpc::In(kFirstProtocol, nonce, selector.table, selector.first, selector.second, next, nextText),
                      rpc::Out(wire::Unused{4}, next, nextText, wire::List(block))))
        return status;
    if (const Status status = GiveSamples(answer, base::TextIn(selector.table), block))
        return status;
    position.position = next;
    if (position.text)
        base::CopyText({position.text, VEV_HCS_POSITION_TEXT_SIZE}, nextText);
    return VEV_OK;
}

} // namespace
} // namespace nsm

VEV_STATUS WINAPI VevRetrieveTableList(uint32_t* level, const char* service, VEV_HCS_TABLE_LIST* tables)
{
    if (!nsm::IsOnlyLevel(level))
        return VEV_NSM_BAD_LEVEL;
    if (!service || !tables)
        return VEV_BAD_ARGUMENT;
    VEV_PORT port;
    if (const Status status = nsm::FindService(service, port))
        return status;

    uint32_t spoken = 0;
    uint32_t count = 0;
    VEV_HCS_TABLE_LIST list{};
    if (const Status status =
            rpc::Call(port, nsm::kListTables, rpc::In(nsm::kFirstProtocol), rpc::Out(spoken, count, list.names)))
        return status;
    if (count > VEV_HCS_MAX_TABLES)
        return VEV_BAD_MESSAGE;
    list.count = count;
    std::memcpy(tables, &list, sizeof list.count + count * VEV_HCS_NAME_SIZE);
    *level = spoken;
    return VEV_OK;
}

VEV_STATUS WINAPI VevGetHCSTableInfo(const char* service, const uint32_t* level, const char* table,
                                     VEV_HCS_TABLE_INFO* info)
{
    if (!nsm::IsOnlyLevel(level))
        return VEV_HCS_BAD_LEVEL;
    const std::string_view name = base::OrEmpty(table);
    if (name.empty() || name.size() > VEV_HCS_NAME_SIZE)
        return VEV_HCS_BAD_TABLE_NAME;
    if (!service || !info)
        return VEV_BAD_ARGUMENT;
    VEV_PORT port;
    if (const Status status = nsm::FindService(service, port))
        return status;
    return rpc::Call(port, nsm::kDescribeTable, rpc::In(nsm::kFirstProtocol, wire::Text(name, VEV_HCS_NAME_SIZE)),
                     rpc::Out(wire::Unused{4}, info->name, info->opaque, info->opaqueText, info->opaque2,
                              info->opaqueText2, info->opaqueText3, info->opaque3, info->opaqueTexts, info->opaque4,
                              info->opaqueTexts2));
}

VEV_STATUS WINAPI VevRetrieveHistory(const uint32_t* level, const char* service, const VEV_HCS_SELECTOR* selector,
                                     void* buffer, uint16_t size, uint16_t* needed, VEV_HCS_POSITION* position)
{
    if (!nsm::IsOnlyLevel(level))
        return VEV_NSM_BAD_LEVEL;
    if (!service || !selector || !needed || !position)
        return VEV_BAD_ARGUMENT;
    return Guarded([&] { return nsm::ReadHistory(service, *selector, nsm::Answer(buffer, size, *needed), *position); });
}
