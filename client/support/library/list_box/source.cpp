/*
 * Fetches the pages of a list box, with one class for each mode that has names to show. A fetch
 * builds the service's query, makes the mode's call and appends entries with a position in
 * percent. The data and index modes spread positions between the two ends that the reply gives.
 * The names mode computes them from index numbers, so it needs the bounds of the whole result
 * first and keeps the context of its latest page. The base class holds the query and the
 * attributes to return, and replaces them only when the mode accepts the new ones.
 */
#include "client/support/library/list_box/source.h"

#include "orvex/dvda_dialogs.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace support {
namespace {

std::string EntryText(std::string_view text)
{
    return std::string(text.substr(0, VEV_NAME_SIZE - 1));
}

VEV_DVDA_QUERY QueryFor(const Scope& scope, const PageRequest& request)
{
    VEV_DVDA_QUERY query = MakePageQuery(scope, request.op, kPageSize, request.prefix);
    query.startPosition = request.position;
    return query;
}

/// The reply places only the first and the last name of its page.
void PlaceNames(const VEV_DVDA_QUERY& reply, Page& page)
{
    // At least 1, so that a page with one name does not divide by 0. For an empty page size() - 1
    // wraps around and becomes -1 as an int, which is raised to 1 as well.
    const int steps = std::max<int>(page.size() - 1, 1);
    // Five names from 20 to 60 make 4 steps and get 20, 30, 40, 50 and 60. Multiplying before
    // dividing keeps the rounding from adding up.
    for (int i = 0; Entry & entry : page)
        entry.position = reply.startPosition + i++ * (reply.endPosition - reply.startPosition) / steps;
}

class DataSource : public Source {
    int Mode() const override { return DL_MODE_DATA; }

    VEV_STATUS Fetch(const Scope& scope, const PageRequest& request, Page& page) override
    {
        VEV_DVDA_QUERY query = QueryFor(scope, request);
        // Must live until the call returns, because the criteria in it point to values in this
        // same buffer.
        const std::vector<char> selection = m_query->Record();
        std::vector<Found> found;
        const VEV_STATUS status =
            RequestData(scope, query, *reinterpret_cast<const VEV_DVDA_ATTR_SEL*>(selection.data()), m_returned, found);
        // The description is set here even without text: it is empty when no attribute is wanted
        // or the object has none.
        for (const auto& [name, values] : found)
            page.push_back({name, values.empty() ? "" : EntryText(values.front().Text())});
        PlaceNames(query, page);
        return status;
    }
};

class IndexSource : public Source {
public:
    // Without a query CurrentQuery() gives null and SetQuery() refuses every record.
    IndexSource() { m_query.reset(); }

private:
    int Mode() const override { return DL_MODE_INDEX; }
    bool CanReturn(const VEV_ATTR_ID&) const override { return true; }

    VEV_STATUS Fetch(const Scope& scope, const PageRequest& request, Page& page) override
    {
        VEV_DVDA_QUERY query = QueryFor(scope, request);
        std::vector<Value> values;
        const VEV_STATUS status = RequestIndex(scope, query, m_returned, values);
        for (const Value& value : values)
            page.push_back({EntryText(value.Text())});
        PlaceNames(query, page);
        return status;
    }
};

/// The service numbers its names, so positions come from the numbers of the first and the last.
class NamesSource : public Source {
public:
    // Starts with names alone; SetReturned() with the description attribute makes Request() ask
    // for descriptions too.
    NamesSource() { m_returned.count = 0; }

private:
    struct Bounds {
        int first;
        int last;
    };

    int Mode() const override { return DL_MODE_NAMES; }

    bool CanAsk(const Query& query) const override
    {
        // The call has room for one pattern besides the name's, and that one is for descriptions.
        // No condition at all passes as well, and Request() then sends "*".
        return query.conditions.size() <= 1 && std::ranges::all_of(query.conditions, [](const Condition& condition) {
                   return condition.match == VEV_DVDA_MATCH_PATTERN &&
                          SameAttribute(condition.attribute, kDescriptionAttribute) &&
                          condition.value.size() <= kLongestNamesPattern;
               });
    }

    VEV_STATUS Fetch(const Scope& scope, const PageRequest& request, Page& page) override
    {
        // A first page measures the result anew, at the cost of two more requests. Other pages
        // reuse the bounds, unless an earlier attempt to find them failed.
        if (request.op == VEV_DVDA_FIRST_PAGE || !m_bounds) {
            if (const VEV_STATUS status = FindBounds(scope))
                return status;
        }
        const auto [first, last] = *m_bounds;
        // Works on a copy, so that a failed or empty page leaves the place from which the next one
        // continues.
        VEV_DVDA_NAMES_CONTEXT context = m_context;
        // Turns percent into an index: with bounds 200 and 600, position 25 gives 200 + 25 * 400 /
        // 100 = 300. VEV_DVDA_CONTINUE goes on from the latest page instead.
        if (request.position != VEV_DVDA_CONTINUE)
            context.firstIndex = context.lastIndex = first + request.position * (last - first) / kLastPosition;
        if (const VEV_STATUS status = Request(scope, request, context, page))
            return status;

        // The reverse of the above, counting up from the page's first index: 300 gives 100 * 100 /
        // 400 = 25. With a single name the range is 0 and must not be a divisor.
        for (int index = context.firstIndex; Entry & entry : page)
            entry.position = last == first ? 0 : (index++ - first) * kLastPosition / (last - first);
        if (!page.empty())
            m_context = context;
        return VEV_OK;
    }

    VEV_STATUS FindBounds(const Scope& scope)
    {
        // Cleared first, so that after a failure in either request the next Fetch() tries again.
        m_bounds.reset();
        VEV_DVDA_NAMES_CONTEXT start{};
        VEV_DVDA_NAMES_CONTEXT end{};
        Page unused;
        if (const VEV_STATUS status = Request(scope, {VEV_DVDA_FIRST_PAGE}, start, unused))
            return status;
        if (const VEV_STATUS status = Request(scope, {VEV_DVDA_LAST_PAGE}, end, unused))
            return status;
        m_bounds = {start.firstIndex, end.lastIndex};
        return VEV_OK;
    }

    VEV_STATUS Request(const Scope& scope, const PageRequest& request, VEV_DVDA_NAMES_CONTEXT& context,
                       Page& page) const
    {
        const uint16_t mode = m_returned.count ? VEV_DVDA_WITH_DESCRIPTIONS : VEV_DVDA_NAMES_ONLY;
        const char* descriptions = m_query->conditions.empty() ? "*" : m_query->conditions.front().value.c_str();
        uint8_t count = kPageSize;
        VEV_DVDA_NAME_LIST names{};
        if (const VEV_STATUS status =
                VevGetDvdaNames(scope.session, request.op, scope.category, &count, &mode, m_query->pattern.c_str(),
                                descriptions, request.prefix.c_str(), &context, &names))
            return status;
        // No index at either end means no names, which callers get as an empty page with VEV_OK.
        if (context.firstIndex == VEV_DVDA_NO_INDEX && context.lastIndex == VEV_DVDA_NO_INDEX)
            return VEV_OK;
        for (const VEV_DVDA_NAME_ENTRY& entry : std::span(names.entries, names.count)) {
            page.push_back({entry.name});
            if (entry.hasDescription)
                page.back().description = EntryText(base::TextIn(entry.description));
        }
        return VEV_OK;
    }

    std::optional<Bounds> m_bounds;
    /// Of the latest page that held names.
    VEV_DVDA_NAMES_CONTEXT m_context{};
};

} // namespace

std::unique_ptr<Source> Source::OfMode(int mode)
{
    switch (mode) {
    case DL_MODE_NAMES:
        return std::make_unique<NamesSource>();
    case DL_MODE_DATA:
        return std::make_unique<DataSource>();
    case DL_MODE_INDEX:
        return std::make_unique<IndexSource>();
    default:
        return nullptr;
    }
}

bool Source::SetQuery(const VEV_DVDA_ATTR_SEL& record)
{
    auto query = Query::FromRecord(record);
    // The new query is checked in full before it replaces the old one.
    if (!m_query || !query || !CanAsk(*query))
        return false;
    m_query = std::move(query);
    return true;
}

bool Source::SetReturned(const VEV_DVDA_ATTR_LIST& record)
{
    // The caller's record may end after the attributes that it counts.
    if (record.count > 1 || (record.count == 1 && !CanReturn(record.attributes[0])))
        return false;
    m_returned = {record.maxReplySize, record.maxValueSize, record.count};
    std::copy_n(record.attributes, record.count, m_returned.attributes);
    return true;
}

bool Source::CanReturn(const VEV_ATTR_ID& attribute) const
{
    return SameAttribute(attribute, kDescriptionAttribute);
}

} // namespace support
