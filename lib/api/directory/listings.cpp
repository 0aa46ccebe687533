// The paged listings: names by pattern, the members of a list, the groups of a server.
#include "lib/api/directory/attribute_fields.h"
#include "lib/api/directory/records.h"

using namespace api;

namespace {

constexpr rpc::Procedure kListNames{kDirectory, 6, 1500_ticks};
constexpr rpc::Procedure kListMembers{kDirectory, 10, 75_ticks};
constexpr rpc::Procedure kFirstServerGroups{kDirectory, 52, 75_ticks};
constexpr rpc::Procedure kPagedServerGroups{kDirectory, 54, 75_ticks};

/// The class of listing whose entries are not names in Latin-1.
constexpr uint16_t kUnconvertedClass = 6;

template <typename Request>
Status FetchPage(VEV_DV_SESS* session, const rpc::Procedure& procedure, const Request& subject, uint16_t* cursor,
                 VEV_ASSOC_RECORD* page)
{
    if (!cursor || !page)
        return VEV_DV_BAD_ARGUMENT;
    uint16_t next = 0;
    const auto names = [&](wire::Reader& reader) { ReadNamePage(reader, *page); };
    const Status status =
        CallDirectory(session, procedure, rpc::In(subject, *cursor), rpc::Out(next, names), RetryIf(*cursor == 0));
    if (status)
        page->page.count = 0;
    else
        *cursor = next;
    return status;
}

void ConvertNames(const VEV_DV_SESS* session, VEV_NAME_PAGE& page)
{
    for (char* name : std::span(page.names, page.count))
        Convert(session, Conversion::FromLatin1, name);
}

struct GroupPage {
    Name continuation;
    std::vector<Name> names;
};

Status FetchFirstGroups(VEV_DV_SESS* session, const Name& server, GroupPage& page)
{
    Name ignored;
    return CallDirectory(session, kFirstServerGroups, rpc::In(server, Name()),
                         rpc::Out(ignored, wire::List(page.names)));
}

template <typename State>
void Keep(const GroupPage& page, State& state)
{
    state.next = 0;
    state.count = std::min<size_t>(page.names.size(), VEV_GROUPS_PER_PAGE);
    for (size_t i = 0; i < state.count; ++i)
        base::CopyText(state.names[i], page.names[i]);
}

Status FetchNextGroups(VEV_DV_SESS* session, VEV_SVR_ALL_GROUPS& state)
{
    const Name server = base::TextIn(state.server);
    GroupPage page;
    uint32_t value = state.value;
    Status status = CallDirectory(
        session, kPagedServerGroups, rpc::In(server, state.continuation, state.value, kNoOptions),
        rpc::Out(page.continuation, value, wire::List(page.names), kReplyTrailer), RetryIf(!state.continuation[0]));
    if (status == VEV_NO_SUCH_PROCEDURE && state.value == 0)
        status = FetchFirstGroups(session, server, page);
    if (status)
        return status;
    state.value = value;
    base::CopyText(state.continuation, page.continuation);
    Keep(page, state);
    return VEV_OK;
}

template <typename State>
Status GiveNextGroup(State& state, char* name, uint16_t size)
{
    const bool remains = state.next < std::min<uint16_t>(state.count, VEV_GROUPS_PER_PAGE);
    GiveText(remains ? base::TextIn(state.names[state.next++]) : "", name, &size);
    return remains ? VEV_OK : VEV_DV_NO_MORE;
}

} // namespace

VEV_STATUS WINAPI VevListSDvNames(VEV_DV_SESS* session, const char* pattern, uint16_t level, uint16_t objectClass,
                                  const VEV_LIST_FILTER* filter, uint16_t* cursor, VEV_ASSOC_RECORD* page)
{
    Name plain;
    if (const Status status = TakeName(session, pattern, plain))
        return status;
    if (!filter)
        return VEV_DV_BAD_ARGUMENT;
    const wire::CountedArray values(filter->count, filter->values);
    const Status status =
        FetchPage(session, kListNames, rpc::In(plain, level, objectClass, filter->first, values), cursor, page);
    if (!status && objectClass != kUnconvertedClass)
        ConvertNames(session, page->page);
    return status;
}

VEV_STATUS WINAPI VevListSDvNicknames(VEV_DV_SESS* session, const char* target, const char* pattern, uint16_t* cursor,
                                      uint16_t* hash, VEV_ASSOC_RECORD* page)
{
    constexpr Status kMissingArgument = 153;
    if (!session || !target || !pattern || !cursor || !hash || !page)
        return kMissingArgument;
    if (*cursor == 0) {
        // Nicknames hold the hash of their target as it is stored.
        Name stored;
        if (const Status status = TakeNewName(session, target, stored))
            return status;
        *hash = VevHashDvName(stored.c_str());
    }
    const VEV_LIST_FILTER filter{.count = 1, .values = {*hash}};
    return VevListSDvNames(session, pattern, VEV_LEVEL_ITEM, VEV_CLASS_NICKNAME, &filter, cursor, page);
}

VEV_STATUS WINAPI VevGetSDvListMembers(VEV_DV_SESS* session, const char* list, uint16_t* cursor, VEV_ASSOC_RECORD* page)
{
    Name plain;
    if (const Status status = TakeName(session, list, plain))
        return status;
    if (const Status status = FetchPage(session, kListMembers, plain, cursor, page))
        return status;
    ConvertNames(session, page->page);
    return VEV_OK;
}

VEV_STATUS WINAPI VevListSDvSvrGroups(VEV_DV_SESS* session, const char* server, uint16_t* start, VEV_SVR_GROUPS* state,
                                      char* name, uint16_t size)
{
    if (!start || !state)
        return VEV_DV_BAD_ARGUMENT;
    if (*start) {
        Name plain;
        if (const Status status = TakeName(session, server, plain))
            return status;
        GroupPage page;
        if (const Status status = FetchFirstGroups(session, plain, page))
            return status;
        Keep(page, *state);
        *start = 0;
    }
    return GiveNextGroup(*state, name, size);
}

VEV_STATUS WINAPI VevListSDvSvrAllGroups(VEV_DV_SESS* session, const char* server, uint16_t* start,
                                         VEV_SVR_ALL_GROUPS* state, char* name, uint16_t size, uint32_t value)
{
    if (!start || !state)
        return VEV_DV_BAD_ARGUMENT;
    if (*start) {
        Name plain;
        if (const Status status = TakeName(session, server, plain))
            return status;
        *state = {.value = value};
        base::CopyText(state->server, plain);
    }
    while (*start || (state->next >= state->count && state->continuation[0])) {
        if (const Status status = FetchNextGroups(session, *state))
            return status;
        *start = 0;
    }
    return GiveNextGroup(*state, name, size);
}
