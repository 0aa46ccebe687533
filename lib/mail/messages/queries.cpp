// Queries that the service runs over a folder.

#include "lib/mail/fields/value_decoding.h"
#include "lib/mail/fields/value_encoding.h"
#include "lib/mail/fields/value_types.h"
#include "lib/mail/session/places.h"

namespace mail {
namespace {

struct VEV_MAIL_QUERY_TERM {
    int16_t kind = 0;
    int16_t connector = 0;
    int16_t comparison = 0;
    FieldCode code;
    SearchValue first;
    SearchValue second;

    void WriteTo(wire::Writer& writer) const { writer(kind, connector, comparison, kSpare, code, first, second); }
};

struct VEV_MAIL_QUERY_RESULT {
    MessageId id;
    MessageId secondId;
    std::vector<Counted<>> values;

    void ReadFrom(wire::Reader& reader) { reader(id, secondId, wire::List(values, VEV_MAIL_MAX_QUERY_FIELDS)); }
};

Status EncodeTerm(const VEV_MAIL_CRITERION& criterion, VEV_MAIL_QUERY_TERM& term)
{
    term.kind = criterion.kind;
    if (criterion.kind != VEV_MAIL_COMPARE_FIELD) {
        term.connector = criterion.connector;
        return VEV_OK;
    }
    term.comparison = criterion.comparison;
    term.code = criterion.code;
    if (const Status status = EncodeSearchValue(criterion.code, criterion.first, term.first))
        return status;
    return criterion.comparison == VEV_MAIL_BETWEEN ? EncodeSearchValue(criterion.code, criterion.second, term.second)
                                                    : VEV_OK;
}

Status EncodeTerms(const VEV_MAIL_CRITERIA& criteria, std::vector<VEV_MAIL_QUERY_TERM>& terms)
{
    if (criteria.count > VEV_MAIL_MAX_CRITERIA || (criteria.count > 0 && !criteria.entries))
        return VEV_MAIL_BAD_PARAMETER;
    for (const VEV_MAIL_CRITERION& criterion : std::span(criteria.entries, criteria.count)) {
        if (const Status status = EncodeTerm(criterion, terms.emplace_back()))
            return status;
    }
    return VEV_OK;
}

Status Open(const Folder& folder, const VEV_MAIL_CRITERIA& criteria, const VEV_MAIL_QUERY_OPTIONS& options,
            uint16_t& query)
{
    std::vector<VEV_MAIL_QUERY_TERM> terms;
    if (const Status status = EncodeTerms(criteria, terms))
        return status;
    std::vector<FieldCode> sortCodes;
    if (options.sortCount > 0 && options.sortCodes) {
        if (!IsFieldCode(options.sortCodes[0]))
            return VEV_MAIL_BAD_PARAMETER;
        sortCodes.emplace_back(options.sortCodes[0]);
    }

    // Whether or not the service could prepare a handle, running the query decides.
    uint16_t prepared = 0;
    if (folder.mailbox.Ask(kPrepareQuery, rpc::In(query), rpc::Out(prepared)) == VEV_OK)
        query = prepared;
    uint16_t running = 0;
    const Status status = folder.Ask(
        kRunQuery, rpc::In(wire::List(terms), wire::List(sortCodes), VEV_MAIL_INDEX_KEY{options.flags}, query),
        rpc::Out(running));
    if (status == VEV_OK)
        query = running;
    return status;
}

/// Values that do not fit the caller's buffers are cut, and those that are not of the type asked for are left out: they
/// are their senders' choice, and must not hide the other messages.
Status FillRow(const VEV_MAIL_QUERY_RESULT& result, std::span<const VEV_MAIL_TYPED_CODE> fields,
               VEV_MAIL_QUERY_ROW& row)
{
    if (result.values.size() != fields.size())
        return VEV_BAD_MESSAGE;
    base::CopyText(row.id, result.id);
    base::CopyText(row.secondId, result.secondId);
    for (size_t i = 0; row.values && i < fields.size(); ++i) {
        const Status status = DecodeValue(fields[i].type, result.values[i].bytes, row.values[i]);
        if (status == VEV_BAD_MESSAGE)
            row.values[i].length = 0;
        else if (status != VEV_OK && status != VEV_MAIL_VALUE_CUT)
            return status;
    }
    return VEV_OK;
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevOpenMailQuery(VEV_MAIL_SESSION* session, const char* mailboxName, const char* folder,
                                   const VEV_MAIL_CRITERIA* criteria, const VEV_MAIL_QUERY_OPTIONS* options,
                                   uint16_t* query)
{
    return InMailbox(session, mailboxName, [&](const Mailbox& mailbox) {
        if (!criteria || !options || !query)
            return VEV_MAIL_BAD_ARGUMENT;
        return Open({mailbox, folder}, *criteria, *options, *query);
    });
}

VEV_STATUS WINAPI VevExtListMailMsgs(VEV_MAIL_SESSION* session, const char* mailboxName, const char* folder,
                                     const char* id, const VEV_MAIL_QUERY_FIELDS* fields, uint16_t a, uint16_t b,
                                     uint16_t* query, const uint16_t* value, int16_t* count, int16_t* returnedA,
                                     VEV_MAIL_QUERY_ROW* rows)
{
    Give(count, 0);
    return InMailbox(session, mailboxName, [&](const Mailbox& mailbox) {
        if (!fields || !query || !value || !rows)
            return VEV_MAIL_BAD_ARGUMENT;
        if (fields->count > VEV_MAIL_MAX_QUERY_FIELDS || (fields->count > 0 && !fields->entries))
            return VEV_MAIL_BAD_PARAMETER;
        const std::span wanted(fields->entries, fields->count);
        if (!std::ranges::all_of(wanted, IsFieldCode, &VEV_MAIL_TYPED_CODE::code))
            return VEV_MAIL_BAD_PARAMETER;
        std::vector<FieldCode> codes;
        for (const VEV_MAIL_TYPED_CODE& field : wanted)
            codes.emplace_back(field.code);

        struct {
            uint16_t a, b, query;
        } returned{};
        std::vector<VEV_MAIL_QUERY_RESULT> results;
        if (const Status status = mailbox.Ask(
                kReadQuery, rpc::In(FolderName(folder), MessageId(id), *value, wire::List(codes), a, b, *query),
                rpc::Out(returned.a, returned.b, returned.query, wire::List(results, VEV_MAIL_MAX_QUERY_RESULTS))))
            return status;
        *query = returned.query;
        for (size_t i = 0; i < results.size(); ++i) {
            if (const Status status = FillRow(results[i], wanted, rows[i]))
                return status;
        }
        Give(count, results.size());
        Give(returnedA, returned.a);
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevCloseMailQuery(VEV_MAIL_SESSION* session, const char* mailboxName, uint16_t query)
{
    return InMailbox(session, mailboxName, [&](const Mailbox& mailbox) {
        uint16_t closed = 0;
        return mailbox.Ask(kCloseQuery, rpc::In(query), rpc::Out(closed));
    });
}
