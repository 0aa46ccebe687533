// The queries of a directory-assistance session.
#include "lib/api/directory/attribute_fields.h"
#include "lib/api/dvda/session.h"

namespace wire {

void Fields(auto& io, Record<VEV_DVDA_QUERY> auto& query)
{
    io(query.op, query.category, query.maxRecords, query.startPosition, query.endPosition,
       Raw(query.pattern, sizeof query.pattern), query.state);
}

void Fields(auto& io, Record<VEV_DVDA_CRITERION> auto& criterion)
{
    io(criterion.match, criterion.vendor, criterion.attribute, criterion.value);
}

void Fields(auto& io, Record<VEV_DVDA_ATTR_SEL> auto& selection)
{
    io(selection.match, selection.selector, selection.namePattern,
       CountedArray(selection.criterionCount, selection.criteria));
}

void Fields(auto& io, Record<VEV_DVDA_ATTR_LIST> auto& wanted)
{
    io(wanted.maxReplySize, wanted.maxValueSize, CountedArray(wanted.count, wanted.attributes));
}

} // namespace wire

namespace api {
namespace {

constexpr rpc::Procedure kGetNames{kDvdaQueries, 3, 300_ticks};
constexpr rpc::Procedure kVerifyName{kDvdaQueries, 5, 75_ticks};
constexpr rpc::Procedure kGetData{kDvdaQueries, 7, 300_ticks};
constexpr rpc::Procedure kGetAttributeIndex{kDvdaQueries, 8, 75_ticks};

constexpr uint16_t kUsualReplySize = 5000;

using Pattern = base::FixedString<VEV_DVDA_PATTERN_SIZE>;

struct NamesRequest {
    uint8_t op = 0;
    uint8_t category = 0;
    uint8_t count = 0;
    VEV_DVDA_NAMES_CONTEXT context{};
    std::array<Pattern, 3> patterns;
};

void Fields(auto& io, wire::Record<NamesRequest> auto& request)
{
    io(request.op, request.category, request.context.firstIndex, request.context.lastIndex, wire::Unused{2},
       request.count, request.context.position, wire::Raw(&request.patterns, sizeof request.patterns));
}

struct FoundName {
    Name name;
    Description description;

    void ReadFrom(wire::Reader& reader) { reader(name, description); }
};

struct FoundValue {
    uint32_t status = DVDA_ATTR_STAT_OK;
    VEV_ATTR_ID id{};
    TypedValue value;

    void ReadFrom(wire::Reader& reader) { reader(status, id, value); }
};

struct FoundRecord {
    Name name;
    std::vector<FoundValue> values;

    void ReadFrom(wire::Reader& reader) { reader(name, wire::List(values, VEV_DVDA_MAX_VALUES)); }
};

/// One call on a session that has been checked.
class Query {
public:
    explicit Query(const DvdaSession& session) : m_session(session), m_characterSet(session.CharacterSet()) {}

    Status GetNames(NamesRequest& request, std::vector<FoundName>& names) const
    {
        for (Pattern& pattern : request.patterns)
            ToService(pattern.data());
        const Status status = rpc::Call(m_session.queryPort, kGetNames, rpc::In(request, m_location, m_session.option),
                                        rpc::Out(request, wire::List(names, VEV_DVDA_PAGE_SIZE)));
        for (FoundName& found : names) {
            ToCaller(found.name.data());
            ToCaller(found.description.data());
        }
        return status;
    }

    Status VerifyName(Name name, uint16_t kind, uint16_t& result, char* text) const
    {
        ToService(name.data());
        const Status status =
            rpc::Call(m_session.queryPort, kVerifyName, rpc::In(name, kind, m_location, m_session.option),
                      rpc::Out(result, wire::Text(text, VEV_DVDA_VERIFY_TEXT_SIZE)));
        ToCaller(text);
        return status;
    }

    Status GetData(VEV_DVDA_QUERY& query, const VEV_DVDA_ATTR_SEL& selection, const VEV_DVDA_ATTR_LIST& wanted,
                   std::vector<FoundRecord>& records) const
    {
        const size_t most = query.maxRecords;
        const auto selected = [&](wire::Writer& writer) { PutSelection(writer, selection); };
        const Status status = Page(kGetData, query, rpc::In(selected, wanted), rpc::Out(wire::List(records, most)));
        for (FoundRecord& record : records)
            ToCaller(record.name.data());
        return status;
    }

    Status GetIndex(VEV_DVDA_QUERY& query, const VEV_DVDA_ATTR_LIST& wanted, VEV_DVDA_INDEX& index) const
    {
        const size_t most = std::max(query.maxRecords, wanted.count);
        std::vector<TypedValue> values;
        if (const Status status = Page(kGetAttributeIndex, query, rpc::In(wanted),
                                       rpc::Out(index.serviceValues, wire::List(values, most))))
            return status;
        index.count = values.size();
        for (size_t i = 0; i < values.size(); ++i)
            Give(values[i], wanted.maxValueSize, index.values[i]);
        return VEV_OK;
    }

    void Give(const FoundValue& found, size_t room, VEV_DVDA_ATTR& attribute) const
    {
        attribute.status = found.status;
        attribute.vendor = found.id.vendor;
        attribute.attribute = found.id.attribute;
        Give(found.value, room, attribute.value);
    }

private:
    void ToService(char* text) const { Convert(m_characterSet, Conversion::ToLatin1, text); }
    void ToCaller(char* text) const { Convert(m_characterSet, Conversion::FromLatin1, text); }

    void ConvertPattern(Conversion conversion, VEV_DVDA_QUERY& query) const
    {
        ConvertStrings(m_characterSet, conversion, {reinterpret_cast<uint8_t*>(query.pattern), sizeof query.pattern});
    }

    /// A failure leaves the caller's query as it was, so that it can be sent again.
    Status Page(const rpc::Procedure& procedure, VEV_DVDA_QUERY& query, const auto& in, const auto& out) const
    {
        VEV_DVDA_QUERY travelling = query;
        ConvertPattern(Conversion::ToLatin1, travelling);
        if (const Status status =
                rpc::Call(m_session.queryPort, procedure, rpc::In(travelling, m_location, m_session.option, in),
                          rpc::Out(travelling, out)))
            return status;
        ConvertPattern(Conversion::FromLatin1, travelling);
        query = travelling;
        return VEV_OK;
    }

    void PutSelection(wire::Writer& writer, const VEV_DVDA_ATTR_SEL& given) const
    {
        if (given.criterionCount > VEV_DVDA_MAX_CRITERIA)
            return writer.Fail();
        // The caller's record may end after its last criterion.
        VEV_DVDA_ATTR_SEL selection{given.match, given.selector, {}, given.criterionCount, {}};
        base::CopyText(selection.namePattern, base::TextIn(given.namePattern));
        ToService(selection.namePattern);
        std::array<wire::Bytes, VEV_DVDA_MAX_CRITERIA> texts;
        for (size_t i = 0; i < given.criterionCount; ++i) {
            VEV_ATTR_VALUE& value = (selection.criteria[i] = given.criteria[i]).value;
            if (value.type == VEV_ATTR_STRING && value.data) {
                texts[i].assign(static_cast<uint8_t*>(value.data), static_cast<uint8_t*>(value.data) + value.count);
                ConvertStrings(m_characterSet, Conversion::ToLatin1, texts[i]);
                value.data = texts[i].data();
            }
        }
        writer(selection);
    }

    void Give(const TypedValue& found, size_t room, VEV_ATTR_VALUE& value) const
    {
        value.type = found.type;
        value.count = value.data ? std::min(found.data.size(), room) / ElementSize(found.type) : 0;
        const std::span given(static_cast<uint8_t*>(value.data), value.count * ElementSize(found.type));
        std::copy_n(found.data.begin(), given.size(), given.begin());
        if (found.type == VEV_ATTR_STRING)
            ConvertStrings(m_characterSet, Conversion::FromLatin1, given);
    }

    const DvdaSession& m_session;
    const uint16_t m_characterSet;
    const Location m_location = WorkstationLocation();
};

template <typename Body>
Status RunQuery(VEV_DVDA_SESSION handle, const Body& body)
{
    DvdaSession session{};
    if (const Status status = ReadDvdaSession(handle, session))
        return status;
    return Guarded([&] { return body(Query(session)); });
}

void GiveEntry(const FoundName& found, bool withDescription, VEV_DVDA_NAME_ENTRY& entry)
{
    base::CopyText(entry.name, found.name);
    entry.hasDescription = withDescription;
    if (withDescription) {
        entry.descriptionKind = 1;
        entry.descriptionSize = found.description.size() + 1;
        base::CopyText(entry.description, found.description);
    }
}

} // namespace
} // namespace api

using api::Query;

VEV_STATUS WINAPI VevGetDvdaNames(VEV_DVDA_SESSION session, uint8_t op, uint8_t category, uint8_t* count,
                                  const uint16_t* mode, const char* namePattern, const char* descriptionPattern,
                                  const char* prefix, VEV_DVDA_NAMES_CONTEXT* context, VEV_DVDA_NAME_LIST* names)
{
    if (!count || !mode || !context || !names)
        return VEV_BAD_ARGUMENT;
    return api::RunQuery(session, [&](const Query& query) {
        if (*mode != VEV_DVDA_NAMES_ONLY && *mode != VEV_DVDA_WITH_DESCRIPTIONS)
            return VEV_DVDA_BAD_MODE;
        api::NamesRequest request{op, category, *count, *context, {namePattern, descriptionPattern, prefix}};
        std::vector<api::FoundName> found;
        if (const Status status = query.GetNames(request, found))
            return status;
        // The caller's list need hold no more than it asked for.
        if (found.size() > *count)
            return VEV_BAD_MESSAGE;
        *context = request.context;
        names->count = *count = found.size();
        for (size_t i = 0; i < found.size(); ++i)
            api::GiveEntry(found[i], *mode == VEV_DVDA_WITH_DESCRIPTIONS, names->entries[i]);
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevVerifyDvdaName(VEV_DVDA_SESSION session, const char* name, uint16_t kind, uint16_t* result,
                                    char text[VEV_DVDA_VERIFY_TEXT_SIZE])
{
    if (!name || !result || !text)
        return VEV_BAD_ARGUMENT;
    *result = 0;
    text[0] = '\0';
    return api::RunQuery(session, [&](const Query& query) { return query.VerifyName(name, kind, *result, text); });
}

VEV_STATUS WINAPI VevGetDvdaData(VEV_DVDA_SESSION session, VEV_DVDA_QUERY* query, const VEV_DVDA_ATTR_SEL* selection,
                                 const VEV_DVDA_ATTR_LIST* wanted, VEV_DVDA_RECORD_LIST* results)
{
    if (!query || !selection || !wanted || !results || !results->records)
        return VEV_BAD_ARGUMENT;
    return api::RunQuery(session, [&](const Query& call) {
        std::vector<api::FoundRecord> found;
        if (const Status status = call.GetData(*query, *selection, *wanted, found))
            return status;
        results->count = found.size();
        for (size_t i = 0; i < found.size(); ++i) {
            VEV_DVDA_RESULT& record = results->records[i];
            if (record.name)
                base::CopyText({record.name, VEV_NAME_SIZE}, found[i].name);
            // The caller has buffers only for the values that it asked for.
            record.valueCount = std::min<size_t>(found[i].values.size(), wanted->count);
            for (size_t k = 0; k < record.valueCount; ++k)
                call.Give(found[i].values[k], wanted->maxValueSize, record.values[k]);
        }
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevGetDvdaAttr(VEV_DVDA_SESSION session, char name[VEV_NAME_SIZE], uint16_t category,
                                 uint16_t selector, VEV_DVDA_ATTR* attribute)
{
    if (!name || !attribute)
        return VEV_BAD_ARGUMENT;
    return api::RunQuery(session, [&](const Query& call) {
        const uint16_t room = attribute->value.count;
        VEV_DVDA_QUERY query{VEV_DVDA_FIRST_PAGE, category, 1, VEV_DVDA_CONTINUE, VEV_DVDA_CONTINUE, {}, {}};
        VEV_DVDA_ATTR_SEL selection{VEV_DVDA_MATCH_PATTERN, selector, {}, 0, {}};
        base::CopyText(selection.namePattern, name);
        const VEV_DVDA_ATTR_LIST wanted{api::kUsualReplySize, room, 1, {{attribute->vendor, attribute->attribute}}};

        std::vector<api::FoundRecord> found;
        if (const Status status = call.GetData(query, selection, wanted, found))
            return status;
        if (query.maxRecords == 0 || found.empty())
            return VEV_DVDA_NO_MATCH;
        const api::FoundRecord& record = found.front();
        if (record.values.size() != 1 || record.values.front().status == DVDA_ATTR_STAT_NOEXIST)
            return VEV_DVDA_NO_ATTRIBUTE;
        base::CopyText({name, VEV_NAME_SIZE}, record.name);
        call.Give(record.values.front(), room, *attribute);
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevGetDvdaAttrIndex(VEV_DVDA_SESSION session, VEV_DVDA_QUERY* query, const VEV_DVDA_ATTR_LIST* wanted,
                                      VEV_DVDA_INDEX* index)
{
    if (!query || !wanted || !index || !index->values)
        return VEV_BAD_ARGUMENT;
    return api::RunQuery(session, [&](const Query& call) { return call.GetIndex(*query, *wanted, *index); });
}
