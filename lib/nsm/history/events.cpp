#include "lib/nsm/agents.h"
#include "lib/nsm/history/linked_answer.h"
#include "lib/nsm/values.h"
#include "orvex/history.h"
#include "orvex/workstation.h"

namespace nsm {
namespace {

constexpr rpc::Procedure kReadEvents{kAlertService, 108, 300_ticks};

constexpr size_t kLongestValueText = 299;
/// By how much a caller whose buffer ran out is told to enlarge it.
constexpr size_t kBufferStep = 1024;

// The types in an event's type list
constexpr uint32_t kTextType = 0;
constexpr uint32_t kU16Type = 2;
constexpr uint32_t kU32Type = 3;

struct EventValue {
    uint16_t kind;
    wire::Bytes data;
};

struct Event {
    VEV_EVENT head;
    base::FixedString<64> text;
    std::vector<EventValue> values;
};

EventValue ReadText(wire::Reader& reader)
{
    return {VEV_EVENT_TEXT, Terminated(reader.TakeText().substr(0, kLongestValueText))};
}

EventValue ReadNumber(wire::Reader& reader, size_t width)
{
    EventValue value{VEV_EVENT_NUMBER};
    AppendNumber(reader, width, value.data);
    return value;
}

/// The values are announced by a text such as "2a0a3": their number, then their types.
Status ReadTypedValues(wire::Reader& reader, std::vector<EventValue>& values)
{
    reader(wire::Unused{2});
    const auto numbers = base::Split(reader.TakeText(), 'a');
    const size_t count = numbers.empty() ? 0 : base::ParseUnsigned(numbers.front()).value_or(0);
    for (size_t i = 1; i <= count; ++i) {
        if (i >= numbers.size())
            return VEV_BAD_MESSAGE;
        const auto type = base::ParseUnsigned(numbers[i]);
        if (type == kTextType)
            values.push_back(ReadText(reader));
        else if (type == kU16Type || type == kU32Type)
            values.push_back(ReadNumber(reader, type == kU16Type ? sizeof(uint16_t) : sizeof(uint32_t)));
        else
            return VEV_EVENTS_UNKNOWN_TYPE;
    }
    return VEV_OK;
}

Status ReadEvent(wire::Reader& reader, uint32_t valueFormat, Event& event)
{
    VEV_EVENT& head = event.head;
    reader(head.shortName, head.opaque2, head.opaque3, head.source, head.opaque, event.text);
    if (valueFormat == VEV_EVENT_ONE_TEXT)
        event.values.push_back(ReadText(reader));
    else if (const Status status = ReadTypedValues(reader, event.values))
        return status;
    head.valueCount = event.values.size();
    return reader.Ok() ? VEV_OK : VEV_BAD_MESSAGE;
}

void AppendEvent(const Answer& answer, LinkedAnswer& layout, size_t& link, Event& event)
{
    const size_t offset = layout.Chain<VEV_EVENT>(link);
    event.head.text = layout.AddText(event.text);
    answer.Write(offset, event.head);

    size_t valueLink = offset + offsetof(VEV_EVENT, values);
    for (const auto& [kind, data] : event.values) {
        const size_t valueOffset = layout.Chain<VEV_EVENT_VALUE>(valueLink);
        answer.Write(valueOffset,
                     VEV_EVENT_VALUE{nullptr, kind, static_cast<uint16_t>(data.size()), layout.AddBytes(data)});
    }
}

Status GiveEvents(const Answer& answer, const VEV_EVENT_REQUEST& request, wire::ByteView block)
{
    VEV_EVENT_LIST list{};
    answer.Write(0, list);
    LinkedAnswer layout(answer, sizeof list);
    size_t link = offsetof(VEV_EVENT_LIST, first);
    for (wire::Reader reader(block); reader.Remaining() > 0;) {
        Event event{};
        if (const Status status = ReadEvent(reader, request.valueFormat, event))
            return status;
        AppendEvent(answer, layout, link, event);
        if (!answer.Holds(layout.Size())) {
            answer.Need(request.size + kBufferStep);
            return VEV_EVENTS_BUFFER_TOO_SMALL;
        }
        answer.Write(offsetof(VEV_EVENT_LIST, count), ++list.count);
    }
    return answer.Need(layout.Size());
}

Status ReadEvents(const VEV_EVENT_REQUEST& request)
{
    const Answer answer(request.buffer, request.size, *request.needed);
    if (!answer.Holds(VEV_HCS_MIN_BUFFER)) {
        answer.Need(VEV_HCS_MIN_BUFFER);
        return VEV_EVENTS_BUFFER_TOO_SMALL;
    }
    VEV_PORT port;
    if (const Status status = FindService(request.service, port))
        return status;
    VEV_NONCE nonce;
    if (const Status status = VevGetNonce(&nonce))
        return status;

    const VEV_EVENT_FILTER& filter = *request.filter;
    uint32_t positions[] = {*request.firstPosition, *request.secondPosition};
    wire::Bytes block;
    if (const Status status =
            rpc::Call(port, kReadEvents,
                      rpc::In(kFirstProtocol, nonce, filter.service, filter.opaque, filter.shortName, filter.secondName,
                              filter.opaque2, request.valueFormat, WorkstationLocation(), positions),
                      rpc::Out(positions, wire::List(block))))
        return status;
    if (const Status status = GiveEvents(answer, request, block))
        return status;
    *request.firstPosition = positions[0];
    *request.secondPosition = positions[1];
    return VEV_OK;
}

} // namespace
} // namespace nsm

VEV_STATUS WINAPI VevRetrieveEvents(const VEV_EVENT_REQUEST* request)
{
    if (!request)
        return VEV_BAD_ARGUMENT;
    if (!nsm::IsOnlyLevel(request->level))
        return VEV_NSM_BAD_LEVEL;
    if (!request->service || !request->needed || !request->firstPosition || !request->secondPosition ||
        !request->filter)
        return VEV_BAD_ARGUMENT;
    return Guarded([&] { return nsm::ReadEvents(*request); });
}
