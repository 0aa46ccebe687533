/*
 * Reads and changes the settings and the on/off switches of a print queue. Settings travel as one
 * large record: a getter fetches it and copies one member out, while a setter fetches it, replaces
 * one member and sends all of it back. A pointer to member selects the setting, and its type
 * selects the Copy overload that converts it to the caller's form. Switches have their own
 * procedures and are bits of a state word.
 */
#include "lib/print/print_service.h"
#include "orvex/print_queues.h"

namespace print {
namespace {

constexpr rpc::Procedure kGetSettings = ServiceProcedure(126);
constexpr rpc::Procedure kSetSettings = ServiceProcedure(127);
constexpr rpc::Procedure kEnable = ServiceProcedure(130);
constexpr rpc::Procedure kDisable = ServiceProcedure(131);
constexpr rpc::Procedure kGetState = ServiceProcedure(132);

/// The switches, as bits of the queue's first state word.
enum Switch : uint16_t {
    kQueuing = 0x1,
    // Two bits make up this switch, and it counts as on only when both are set.
    kPrinting = 0x6,
};

using Name = base::FixedString<VEV_NAME_SIZE>;

struct NameList {
    uint16_t count;
    Name names[VEV_PRINT_QUEUE_NAMES];
};

void Fields(auto& io, wire::Record<NameList> auto& list)
{
    // Only the names in use travel. A count above VEV_PRINT_QUEUE_NAMES fails the message in
    // either direction.
    io(wire::CountedArray(list.count, list.names));
}

/// The fields without a meaning here go back to the service as they came.
struct Settings {
    Name name;
    uint8_t leadingFields[10];
    uint32_t maxJobs;
    uint32_t maxJobSize;
    uint8_t furtherFields[6];
    NameList firstList;
    NameList operators;
    NameList users;
    NameList lastList;
    base::FixedString<128> text;
    wire::Bytes data;
};

void Fields(auto& io, wire::Record<Settings> auto& settings)
{
    // This order is the layout on the wire for both the reply and the request. A field left out
    // here would shift all that follow it.
    io(settings.name, settings.leadingFields, settings.maxJobs, settings.maxJobSize, settings.furtherFields,
       settings.firstList, settings.operators, settings.users, settings.lastList, settings.text,
       wire::List(settings.data));
}

void Copy(const uint32_t& setting, uint32_t* value)
{
    *value = setting;
}

void Copy(const uint32_t* value, uint32_t& setting)
{
    setting = *value;
}

// Fills all VEV_PRINT_QUEUE_NAMES slots, so the caller's array must have that many. Slots beyond
// the count come out empty because GetSetting starts from a zeroed record.
void Copy(const NameList& list, char (*slots)[VEV_NAME_SIZE])
{
    for (size_t i = 0; i < VEV_PRINT_QUEUE_NAMES; ++i)
        base::CopyText(slots[i], list.names[i]);
}

void Copy(const char (*slots)[VEV_NAME_SIZE], NameList& list)
{
    // The count doubles as the index. The first empty slot ends the list, so "A", "B", "" gives a
    // count of 2, and a shorter array needs such an empty slot at its end. Old names past the new
    // count may stay in the record, but they are not sent.
    for (list.count = 0; list.count < VEV_PRINT_QUEUE_NAMES && slots[list.count][0] != '\0'; ++list.count)
        list.names[list.count] = base::TextIn(slots[list.count]);
}

template <typename Setting, typename Value>
Status GetSetting(const VEV_PRINT_SESS* session, Setting Settings::*setting, Value* value)
{
    Settings settings{};
    const Status status = Call(session, kGetSettings, rpc::In(), rpc::Out(settings));
    // The caller's value is written only on success. With a null pointer the call still reports
    // the status.
    if (status == VEV_OK && value)
        Copy(settings.*setting, value);
    return status;
}

// The record has to be read first, as the request carries every setting and a fresh one would
// reset the others to zero. A failed read returns before anything is sent.
template <typename Setting, typename Value>
Status SetSetting(const VEV_PRINT_SESS* session, Setting Settings::*setting, const Value* value)
{
    Settings settings{};
    if (const Status status = Call(session, kGetSettings, rpc::In(), rpc::Out(settings)))
        return status;
    // With a null value the record goes back as it was read.
    if (value)
        Copy(value, settings.*setting);
    return Call(session, kSetSettings, rpc::In(settings));
}

Status SetSwitch(const VEV_PRINT_SESS* session, const rpc::Procedure& procedure, Switch which)
{
    // The switch travels as its 16-bit mask, so printing is sent as 6 and queuing as 1.
    return IsValid(session) ? Call(session, procedure, rpc::In(which)) : VEV_PRINT_BAD_SESSION;
}

Status GetSwitch(const VEV_PRINT_SESS* session, Switch which, uint16_t* isOn)
{
    if (!IsValid(session))
        return VEV_PRINT_BAD_SESSION;
    if (!isOn)
        return VEV_PRINT_BAD_ARGUMENT;
    // The array must cover the whole reply layout of six words, though only the first is used
    // here.
    uint16_t state[6] = {};
    const Status status = Call(session, kGetState, rpc::In(), rpc::Out(state));
    if (status == VEV_OK)
        *isOn = (state[0] & which) == which;
    return status;
}

} // namespace
} // namespace print

using namespace print;

VEV_STATUS WINAPI VevGetPrintingState(const VEV_PRINT_SESS* session, uint16_t* printing)
{
    return GetSwitch(session, kPrinting, printing);
}

VEV_STATUS WINAPI VevEnablePrinting(const VEV_PRINT_SESS* session)
{
    return SetSwitch(session, kEnable, kPrinting);
}

VEV_STATUS WINAPI VevDisablePrinting(const VEV_PRINT_SESS* session)
{
    return SetSwitch(session, kDisable, kPrinting);
}

VEV_STATUS WINAPI VevGetQueuingState(const VEV_PRINT_SESS* session, uint16_t* queuing)
{
    return GetSwitch(session, kQueuing, queuing);
}

VEV_STATUS WINAPI VevEnableQueuing(const VEV_PRINT_SESS* session)
{
    return SetSwitch(session, kEnable, kQueuing);
}

VEV_STATUS WINAPI VevDisableQueuing(const VEV_PRINT_SESS* session)
{
    return SetSwitch(session, kDisable, kQueuing);
}

VEV_STATUS WINAPI VevGetMaxPrintJobs(const VEV_PRINT_SESS* session, uint32_t* jobs)
{
    return GetSetting(session, &Settings::maxJobs, jobs);
}

VEV_STATUS WINAPI VevSetMaxPrintJobs(const VEV_PRINT_SESS* session, const uint32_t* jobs)
{
    return SetSetting(session, &Settings::maxJobs, jobs);
}

VEV_STATUS WINAPI VevGetMaxPrintJobSize(const VEV_PRINT_SESS* session, uint32_t* size)
{
    return GetSetting(session, &Settings::maxJobSize, size);
}

VEV_STATUS WINAPI VevSetMaxPrintJobSize(const VEV_PRINT_SESS* session, const uint32_t* size)
{
    return SetSetting(session, &Settings::maxJobSize, size);
}

VEV_STATUS WINAPI VevGetQueueOperators(const VEV_PRINT_SESS* session, char names[][VEV_NAME_SIZE])
{
    return GetSetting(session, &Settings::operators, names);
}

VEV_STATUS WINAPI VevSetQueueOperators(const VEV_PRINT_SESS* session, const char names[][VEV_NAME_SIZE])
{
    return SetSetting(session, &Settings::operators, names);
}

VEV_STATUS WINAPI VevGetQueueUsers(const VEV_PRINT_SESS* session, char names[][VEV_NAME_SIZE])
{
    return GetSetting(session, &Settings::users, names);
}

VEV_STATUS WINAPI VevSetQueueUsers(const VEV_PRINT_SESS* session, const char names[][VEV_NAME_SIZE])
{
    return SetSetting(session, &Settings::users, names);
}
