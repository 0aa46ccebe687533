#include "lib/api/tasking/search_query.h"

#include "orvex/tasking.h"

namespace api {
namespace {

constexpr size_t kShortQuerySize = 10;
/// What a daemon reports to askers that know only 16-bit revisions.
constexpr uint16_t kShortRevision = 0x7E10;

/// A selector is a list of (key, value) bytes, in which key 0 stands for any service.
std::optional<uint8_t> ValueForAny(wire::ByteView selector)
{
    if (selector.empty())
        return 0;
    for (size_t i = 0; i + 1 < selector.size(); i += 2) {
        if (selector[i] == 0)
            return selector[i + 1];
    }
    return std::nullopt;
}

} // namespace

std::optional<SearchQuery> SearchQuery::Parse(wire::ByteView datagram)
{
    SearchQuery query{.isShort = datagram.size() == kShortQuerySize};
    wire::Reader reader(datagram);
    reader(query.kind, query.version, wire::As<uint16_t>(query.lowest), wire::As<uint16_t>(query.highest),
           wire::Unused{2});
    if (!query.isShort) {
        reader(query.lowest, query.highest);
        for (wire::ByteView& selector : query.selectors)
            selector = reader.TakeBytes(reader.Read<uint8_t>());
    }
    if (!reader.Ok() || (query.kind != VEV_QUERY_USUAL && query.kind != VEV_QUERY_PATIENT))
        return std::nullopt;
    return query;
}

bool SearchQuery::AdmitsAnyService() const
{
    constexpr uint8_t kThirdCounts = 0x01;
    constexpr uint8_t kFourthCounts = 0x02;
    const auto options = ValueForAny(selectors[1]);
    return options && (!(*options & kThirdCounts) || ValueForAny(selectors[2])) &&
           (!(*options & kFourthCounts) || ValueForAny(selectors[3]));
}

wire::Bytes EncodeSearchAnswer(const VEV_PORT& ownPort, bool isShort)
{
    wire::Bytes answer =
        wire::Encode(kLocationAnswer, kLocationVersion, kShortRevision, ownPort, uint32_t{VEV_DAEMON_REVISION});
    answer.resize(isShort ? kShortAnswerSize : kLongAnswerSize);
    return answer;
}

} // namespace api
