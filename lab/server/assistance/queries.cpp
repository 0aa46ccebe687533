// The query interface of directory assistance.
#include "lab/server/assistance/index.h"
#include "orvex/dvda.h"
#include "orvex/rpc.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <set>

namespace lab {
namespace {

constexpr uint16_t kGetNames = 3;
constexpr uint16_t kVerifyName = 5;
constexpr uint16_t kGetData = 7;
constexpr uint16_t kGetAttributeIndex = 8;

constexpr size_t kHundredPercent = 100;

/// The indexes from `first` up to, but not including, `end`.
struct Range {
    size_t first = 0;
    size_t end = 0;

    size_t Size() const { return end - first; }
};

/// The page that an operation reaches from the page `previous` of a sorted list.
Range PageOf(const std::vector<std::string>& keys, uint16_t op, size_t count, Range previous, const std::string& prefix)
{
    // Both ends are clamped to the list. With 10 keys and a count of 4, starting at 8 gives 8 to
    // 10, and starting at 12 gives the empty range at 10.
    const auto from = [&](size_t first) {
        return Range{std::min(first, keys.size()), std::min(first + count, keys.size())};
    };
    // Counts back from the end and stops at the list's start: with a count of 4, ending at 3 gives
    // the short page 0 to 3.
    const auto upTo = [&](size_t end) {
        end = std::min(end, keys.size());
        return Range{end - std::min(end, count), end};
    };
    switch (op) {
    case VEV_DVDA_FIRST_PAGE:
        return from(0);
    case VEV_DVDA_LAST_PAGE:
        return upTo(keys.size());
    case VEV_DVDA_NEXT_PAGE:
        return from(previous.end);
    case VEV_DVDA_PREVIOUS_PAGE:
        return upTo(previous.first);
    case VEV_DVDA_PAGE_AT_PREFIX:
        // The search needs keys that are folded and sorted, as both callers supply them. Among
        // "anna", "bob" and "carl" the prefix "b" starts the page at index 1; a prefix beyond the
        // last key gives an empty page.
        return from(std::ranges::lower_bound(keys, FoldName(prefix)) - keys.begin());
    default:
        Fail(VEV_DVDA_BAD_MODE);
    }
}

std::vector<std::string> KeysOf(const std::vector<IndexEntry>& entries)
{
    std::vector<std::string> keys;
    for (const IndexEntry& entry : entries)
        keys.push_back(FoldName(entry.name));
    return keys;
}

std::string ReadPattern(Decoder& in)
{
    return Attribute{VEV_ATTR_STRING, in.Raw(VEV_DVDA_PATTERN_SIZE)}.Text();
}

void WritePattern(Encoder& out, const std::string& pattern)
{
    // The pattern must fit its field, since the padding is the field's size less the pattern's
    // length.
    out.Raw(pattern).Zeros(VEV_DVDA_PATTERN_SIZE - pattern.size());
}

void SkipLocationAndOption(Decoder& in)
{
    in.Text();
    in.U8();
}

std::string DescriptionOf(const IndexEntry& entry)
{
    const Attribute* description = entry.Find(kDescriptionAttribute);
    return description ? description->Text().substr(0, VEV_DESCRIPTION_SIZE - 1) : "";
}

struct Query {
    explicit Query(Decoder& in)
        : op(in.U16()), category(in.U16()), count(in.U16()), startPosition(in.U16()), endPosition(in.U16()),
          prefix(ReadPattern(in)), hasState(in.U16() != 0), previous{in.U16(), in.U16()}
    {
        in.Raw(kUnusedStateSize);
        SkipLocationAndOption(in);
    }

    // Writes the head of the reply: the request's own values, the page's size and position, and
    // the state that the caller may send back with its next request.
    void Answer(Encoder& out, Range page, size_t total) const
    {
        // Needs a total of at least 2, as it divides by the last index. In a list of 5, the page 2
        // to 4 runs from 2 * 100 / 4 = 50 percent to 3 * 100 / 4 = 75 percent.
        const auto percentAt = [&](size_t index) { return std::min(index, total - 1) * kHundredPercent / (total - 1); };
        out.U16(op).U16(category).U16(page.Size());
        out.U16(total < 2 ? 0 : percentAt(page.first));
        // Raising the end to at least 1 keeps an empty page at the list's start from wrapping
        // below zero.
        out.U16(total < 2 ? kHundredPercent : percentAt(std::max<size_t>(page.end, 1) - 1));
        WritePattern(out, prefix);
        out.U16(true).U16(previous.first).U16(previous.end).Zeros(kUnusedStateSize);
    }

    static constexpr size_t kUnusedStateSize = 8;

    // Members are initialised in the order of their declaration, and each one reads from the
    // request, so this order is the wire order.
    uint16_t op;
    uint16_t category;
    uint16_t count;
    uint16_t startPosition;
    uint16_t endPosition;
    std::string prefix;
    bool hasState;
    /// The latest page that was not empty.
    Range previous;
};

struct Criterion {
    explicit Criterion(Decoder& in) : match(in.U16()), id{in.U32(), in.U32()}, value(ReadValue(in)) {}

    bool IsMetBy(const IndexEntry& entry) const
    {
        const Attribute* held = entry.Find(id);
        // A test for presence ignores the value that came with the criterion.
        if (match == VEV_DVDA_MATCH_PRESENT || match == VEV_DVDA_MATCH_ABSENT)
            return (held != nullptr) == (match == VEV_DVDA_MATCH_PRESENT);
        // Values other than text are compared byte for byte, and an entry without the attribute
        // does not meet the criterion.
        if (value.type != VEV_ATTR_STRING)
            return held && held->data == value.data;
        // A missing attribute counts as empty text here, so an entry without it can still meet the
        // criterion.
        const std::string text = held ? held->Text() : "";
        return match == VEV_DVDA_MATCH_PATTERN ? MatchesText(value.Text(), text) : SameName(value.Text(), text);
    }

    uint16_t match;
    AttributeId id;
    Attribute value;
};

struct WantedValues {
    explicit WantedValues(Decoder& in)
    {
        in.U16();
        maxSize = in.U16();
        for (uint16_t count = in.U16(); count > 0; --count)
            ids.push_back(AttributeId{in.U32(), in.U32()});
    }

    Attribute Cut(Attribute value) const
    {
        // Keeps whole elements only: with a limit of 10 bytes and elements of 4, two elements or 8
        // bytes remain.
        value.data.resize(std::min(value.Count(), maxSize / value.ElementSize()) * value.ElementSize());
        return value;
    }

    size_t maxSize = 0;
    std::vector<AttributeId> ids;
};

class Queries {
public:
    explicit Queries(Network& network) : m_index(network.Service<AssistanceIndex>())
    {
        for (const Config& id : network.Section("assistance")["indexed"].Items())
            m_indexed.emplace(id["vendor"].Number(), id["attribute"].Number());
        network.Serve(kAnyPort, VEV_SERVICE_DVDA, kGetNames, [this](Call& call) { GetNames(call); });
        network.Serve(kAnyPort, VEV_SERVICE_DVDA, kVerifyName, [this](Call& call) { VerifyName(call); });
        network.Serve(kAnyPort, VEV_SERVICE_DVDA, kGetData, [this](Call& call) { GetData(call); });
        network.Serve(kAnyPort, VEV_SERVICE_DVDA, kGetAttributeIndex, [this](Call& call) { GetAttributeIndex(call); });
    }

private:
    /// Writes the query's part of the reply. For callers that do not send the state back, it is also kept here.
    Range TurnPage(Call& call, Query query, const std::vector<std::string>& keys)
    {
        // The first call from a sender creates the range 0 to 0, from which the next page is the
        // first one. This is a reference, so the assignment below updates the map.
        Range& kept = m_latestPages[{call.sender, call.procedure}];
        if (!query.hasState)
            query.previous = kept;
        // A position from 0 to 100 replaces one edge of the previous page; a larger number leaves
        // it alone. With 11 keys, a start position of 50 makes the next page begin at index 5, and
        // an end position of 50 makes the previous page end with index 5.
        Range from = query.previous;
        const size_t last = std::max<size_t>(keys.size(), 1) - 1;
        if (query.startPosition <= kHundredPercent)
            from.end = query.startPosition * last / kHundredPercent;
        if (query.endPosition <= kHundredPercent)
            from.first = query.endPosition * last / kHundredPercent + 1;

        const Range page = PageOf(keys, query.op, query.count, from, query.prefix);
        // An empty page is not remembered, so a caller that has run past the end can still turn
        // back from the last page that had content.
        if (page.Size() > 0)
            kept = query.previous = page;
        query.Answer(call.out, page, keys.size());
        return page;
    }

    /// Browse lists send a name pattern, a description pattern and a typed prefix, which is empty for the first page.
    /// The network provider sends the three parts of a name.
    bool AreNameParts(uint8_t op, const std::string& joined, const std::string& third)
    {
        // Only a first page can tell the two kinds of caller apart, by its third pattern. The
        // joined patterns are remembered so that later pages of the same search are read the same
        // way; the insertion comes first so that the first page is recognised too.
        if (op == VEV_DVDA_FIRST_PAGE && !third.empty())
            m_nameSearches.insert(joined);
        return op != VEV_DVDA_PAGE_AT_PREFIX && m_nameSearches.contains(joined);
    }

    void GetNames(Call& call)
    {
        const uint8_t op = call.in.U8();
        const uint8_t category = call.in.U8();
        // The request names the last index of its page, while a Range ends one past it: 10 and 19
        // become 10 to 20.
        const Range previous{call.in.U16(), call.in.U16() + 1u};
        call.in.U16();
        const size_t count = std::min<size_t>(call.in.U8(), VEV_DVDA_PAGE_SIZE);
        const uint8_t position = call.in.U8();
        // The braces guarantee that the three patterns are read from left to right.
        const std::string patterns[] = {ReadPattern(call.in), ReadPattern(call.in), ReadPattern(call.in)};
        const auto& [namePattern, descriptionPattern, prefix] = patterns;
        SkipLocationAndOption(call.in);

        const std::string joined = base::Join(patterns, "@");
        const bool areParts = AreNameParts(op, joined, prefix);
        std::vector<IndexEntry> entries = m_index.Select(category, areParts ? joined : namePattern);
        // When the patterns are the parts of a name, the second one is no description pattern, so
        // nothing is filtered by it.
        std::erase_if(entries, [pattern = areParts ? "" : descriptionPattern](const IndexEntry& entry) {
            return !pattern.empty() && !MatchesText(pattern, DescriptionOf(entry));
        });
        const Range page = PageOf(KeysOf(entries), op, count, previous, prefix);
        const bool empty = page.Size() == 0;
        call.out.U8(op).U8(category);
        // The reply gives the last index itself, hence the 1 taken off. An empty page has no such
        // index, and subtracting could wrap below zero.
        call.out.U16(empty ? VEV_DVDA_NO_INDEX : page.first).U16(empty ? VEV_DVDA_NO_INDEX : page.end - 1);
        call.out.U16(0).U8(page.Size()).U8(position);
        for (const std::string& pattern : patterns)
            WritePattern(call.out, pattern);
        call.out.U16(page.Size());
        // PageOf keeps its range within the keys, and there is one key for each entry, so the
        // slice cannot leave the list.
        for (const IndexEntry& entry : std::span(entries).subspan(page.first, page.Size()))
            call.out.Text(entry.name).Text(DescriptionOf(entry));
    }

    /// The kind is a category, the result the number of names that match, and the text the first of them.
    void VerifyName(Call& call) const
    {
        const std::string name = call.in.Text();
        const std::vector<IndexEntry> entries = m_index.Select(call.in.U16(), name);
        SkipLocationAndOption(call.in);
        call.out.U16(entries.size()).Text(entries.empty() ? "" : entries.front().name);
    }

    void GetData(Call& call)
    {
        const Query query(call.in);
        call.in.U16(); // how the name is matched; one without wildcards matches itself alone
        const uint16_t selector = call.in.U16();
        std::vector<IndexEntry> entries = m_index.Select(query.category, call.in.Text());
        // The selector narrows the list by subtype, and only when all services are asked for; 0
        // and the "any" value keep every subtype.
        if (query.category == VEV_DVDA_ALL_SERVICES && selector != 0 && selector != VEV_DVDA_ANY_SELECTOR)
            std::erase_if(entries, [&](const IndexEntry& entry) { return entry.subtype != selector; });
        // An entry must meet all criteria. Each one is read even when no entries are left, because
        // the wanted values follow them in the request.
        for (uint16_t count = call.in.U16(); count > 0; --count) {
            const Criterion criterion(call.in);
            std::erase_if(entries, [&](const IndexEntry& entry) { return !criterion.IsMetBy(entry); });
        }
        const WantedValues wanted(call.in);

        const Range page = TurnPage(call, query, KeysOf(entries));
        call.out.U16(page.Size());
        for (const IndexEntry& entry : std::span(entries).subspan(page.first, page.Size())) {
            call.out.Text(entry.name).U16(wanted.ids.size());
            for (const AttributeId& id : wanted.ids) {
                const Attribute* held = entry.Find(id);
                // The limit is compared in bytes, and the status tells the caller that the value
                // below is shortened.
                const bool cut = held && held->data.size() > wanted.maxSize;
                call.out.U32(!held ? DVDA_ATTR_STAT_NOEXIST : cut ? DVDA_ATTR_STAT_TRUNC : DVDA_ATTR_STAT_OK);
                call.out.U32(id.first).U32(id.second);
                // A missing attribute still takes its place with a value of type none, so the
                // reply has one value for each wanted id, in the order of the request.
                WriteValue(call.out, held ? wanted.Cut(*held) : Attribute{VEV_ATTR_NONE});
            }
        }
    }

    void GetAttributeIndex(Call& call)
    {
        const Query query(call.in);
        const WantedValues wanted(call.in);
        // Exactly one attribute may be asked for, and it must be among those that the network file
        // lists as indexed.
        if (wanted.ids.size() != 1 || !m_indexed.contains(wanted.ids.front()))
            Fail(VEV_DVDA_NOT_INDEXED);
        const AttributeId id = wanted.ids.front();

        // Values whose folded texts are equal are listed once, in the form held by the first entry
        // in name order. The map also sorts the keys, as PageOf needs.
        std::map<std::string, Attribute> values;
        for (const IndexEntry& entry : m_index.Select(query.category, "*")) {
            if (const Attribute* held = entry.Find(id))
                values.emplace(FoldName(held->Text()), *held);
        }
        std::vector<std::string> keys;
        for (const auto& [key, value] : values)
            keys.push_back(key);

        const Range page = TurnPage(call, query, keys);
        call.out.U32(id.first).U32(id.second).U32(keys.size()).U16(page.Size());
        for (const std::string& key : std::span(keys).subspan(page.first, page.Size()))
            WriteValue(call.out, wanted.Cut(values[key]));
    }

    AssistanceIndex& m_index;
    std::set<std::string> m_nameSearches;
    std::set<AttributeId> m_indexed;
    // The procedure is part of the key so that one sender's pages of names and of attribute values
    // do not disturb each other.
    std::map<std::pair<Address, uint16_t>, Range> m_latestPages;
};

const ServiceRegistration<Queries> kRegistration;

} // namespace
} // namespace lab
