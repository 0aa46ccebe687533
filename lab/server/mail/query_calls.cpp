// Queries and indexes. Values are compared as they are encoded, and terms are combined from left to right.
#include "lab/server/mail/mail_call.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace lab::mail {
namespace {

// Answers the mail calls that search a folder, page through the result and keep a folder's list of
// indexes. Prepare hands out a number, Run tests the folder's messages and stores the matching ids
// in the session under a number from its request, Read turns a slice of those ids into field
// values, and Close drops them. Values are taken off a request in a fixed order, so some are read
// just to reach the next. Indexes are stored and listed here but play no part in Run, which goes
// through the messages one by one.
enum Comparison : uint16_t {
    kEqual,
    kUnequal,
    kLess,
    kAtMost,
    kGreater,
    kAtLeast,
    kBetween = VEV_MAIL_BETWEEN,
};

/// Any other connector means "and".
constexpr uint16_t kOr = 2;

struct Term {
    uint16_t kind;
    uint16_t connector;
    uint16_t comparison;
    uint16_t spare;
    std::string code;
    std::string first;
    std::string second;

    bool HoldsFor(const std::string& value) const
    {
        switch (comparison) {
        case kEqual:
            return value == first;
        case kUnequal:
            return value != first;
        case kLess:
            return value < first;
        case kAtMost:
            return value <= first;
        case kGreater:
            return value > first;
        case kAtLeast:
            return value >= first;
        case kBetween:
            return value >= first && value <= second;
        }
        Fail(VEV_MAIL_BAD_PARAMETER);
    }
};

// The result starts true with connector 0, so the first comparison decides alone and an empty list
// matches. With A true, or, B true, and, C false, the steps give true, true, then false, where a
// higher precedence for "and" would have kept the message.
bool Matches(const Message& message, const std::vector<Term>& terms)
{
    bool result = true;
    uint16_t connector = 0;
    for (const Term& term : terms) {
        // Such a term carries no comparison; its connector stays in force until another replaces
        // it.
        if (term.kind != VEV_MAIL_COMPARE_FIELD) {
            connector = term.connector;
            continue;
        }
        const bool holds = term.HoldsFor(message.Value(term.code));
        result = connector == kOr ? result || holds : result && holds;
    }
    return result;
}

std::vector<std::string> TakeCodes(Decoder& in)
{
    std::vector<std::string> codes(in.U16());
    std::ranges::generate(codes, [&] { return in.Text(); });
    return codes;
}

VEV_MAIL_INDEX_KEY TakeKey(Decoder& in)
{
    VEV_MAIL_INDEX_KEY key{in.U32(), in.U8(), in.U8()};
    base::CopyText(key.locale, in.Text());
    return key;
}

void Prepare(MailCall& call)
{
    call.TakeMailbox();
    // This drops the results under the caller's earlier number, if there are some. The new number
    // has no entry until Run stores one, and Read and Close refuse it before that.
    call.session->queries.erase(call.in.U16());
    call.out.U16(++call.session->lastQuery);
}

void Run(MailCall& call)
{
    const Folder& folder = call.TakeFolder();
    Decoder& in = call.in;
    std::vector<Term> terms(in.U16());
    // Braces evaluate their values from left to right, which ties the order of reading to the
    // order of Term's fields.
    for (Term& term : terms)
        term = {in.U16(), in.U16(), in.U16(), in.U16(), in.Text(), call.TakeCounted(), call.TakeCounted()};
    const std::vector<std::string> sortCodes = TakeCodes(in);
    TakeKey(in);
    const uint16_t handle = in.U16();

    // Equal keys keep the order in which they were inserted, so ties stay in folder order, as do
    // all matches when no sort field is given. Sort fields after the first have no effect.
    std::multimap<std::string, std::string> sorted;
    for (const Message& message : folder.messages) {
        if (Matches(message, terms))
            sorted.emplace(sortCodes.empty() ? "" : message.Value(sortCodes.front()), message.id);
    }
    std::vector<std::string>& found = call.session->queries[handle] = {};
    for (const auto& [key, id] : sorted)
        found.push_back(id);
    call.out.U16(handle);
}

/// The two numbers are the first position and the most rows wanted; the total and the next position come back.
void Read(MailCall& call)
{
    Folder& folder = call.TakeFolder();
    call.in.Text();
    call.in.U16();
    const std::vector<std::string> codes = TakeCodes(call.in);
    const uint16_t start = call.in.U16();
    const size_t most = std::min<size_t>(call.in.U16(), VEV_MAIL_MAX_QUERY_RESULTS);
    const auto query = call.session->queries.find(call.in.U16());
    if (query == call.session->queries.end())
        Fail(VEV_MAIL_BAD_PARAMETER);

    const auto& [handle, found] = *query;
    // With 12 ids, a start of 5 and 5 rows allowed, the next position is 10; from there it is 12,
    // equal to the total, which tells the caller that nothing is left.
    call.out.U16(found.size()).U16(std::min(start + most, found.size())).U16(handle);
    call.PutPage(found, start, most, [&](const std::string& id) {
        const Message& message = folder.MessageNamed(id);
        call.out.Text(id).Text(folder.name).U16(codes.size());
        for (const std::string& code : codes)
            call.PutCounted(message.Value(code));
    });
}

void Close(MailCall& call)
{
    call.TakeMailbox();
    if (call.session->queries.erase(call.in.U16()) == 0)
        Fail(VEV_MAIL_BAD_PARAMETER);
    call.out.U16(0);
}

void AddIndex(MailCall& call)
{
    Folder& folder = call.TakeFolder();
    const std::string code = call.in.Text();
    if (folder.indexes.size() == VEV_MAIL_MAX_INDEXES)
        Fail(VEV_MAIL_DATA_TOO_LONG);
    // An index that already has this code is replaced whole.
    folder.indexes[code] = {.type = call.in.U32(), .width = call.in.U16(), .key = TakeKey(call.in)};
}

void RemoveIndex(MailCall& call)
{
    Folder& folder = call.TakeFolder();
    if (folder.indexes.erase(call.in.Text()) == 0)
        Fail(VEV_MAIL_UNKNOWN_FIELD);
}

void ResetIndexes(MailCall& call)
{
    call.TakeFolder().indexes.clear();
}

void ListIndexes(MailCall& call)
{
    call.PutPage(call.TakeFolder().indexes, 0, VEV_MAIL_MAX_INDEXES, [&](const auto& entry) {
        const auto& [code, index] = entry;
        call.out.Text(code).U32(index.type).U16(index.width);
        call.out.U32(index.key.flags).U8(index.key.reserved).U8(index.key.kind).Text(index.key.locale).U16(index.state);
    });
}

} // namespace

void ServeQueries(Procedures procedures)
{
    procedures.Serve(kMailInterface, 55, 7, Prepare);
    procedures.Serve(kMailInterface, 56, 7, Run);
    procedures.Serve(kMailInterface, 57, 7, Close);
    procedures.Serve(kMailInterface, 58, 7, Read);
    procedures.Serve(kMailInterface, 64, 7, ListIndexes);
    procedures.Serve(kMailInterface, 65, 7, AddIndex);
    procedures.Serve(kMailInterface, 66, 7, RemoveIndex);
    procedures.Serve(kMailInterface, 70, 7, ResetIndexes);
}

} // namespace lab::mail
