/*
 * Sends requests to directory assistance and turns the replies into values that own their bytes.
 * RequestData() and RequestIndex() first lay out the buffers, let the reply records point into
 * them, make the call and copy the results out before the buffers go. LookUp() is a RequestData()
 * for a single name. Both request functions raise a shared serial before their call, so a failed
 * request counts as well.
 */
#include "client/support/library/list_box/requests.h"

#include "platform/base/strings.h"

#include <algorithm>
#include <array>
#include <atomic>

namespace support {
namespace {

// Shared by all scopes, so a request in one session also changes the serial that a list on another
// session sees.
std::atomic<unsigned> g_serial;

/// Room for the values of one reply.
class ValueBuffers {
public:
    // The extra byte keeps the index in Next() valid when size is 0 and each slot starts at 0.
    ValueBuffers(size_t count, size_t size) : m_bytes(count * size + 1), m_size(size) {}

    // Slots go out in order: with a size of 1000 the third call gives offset 2000. Callers must
    // not ask for more than the count given to the constructor.
    void* Next() { return &m_bytes[m_size * m_given++]; }

    Value Read(const VEV_ATTR_VALUE& value) const
    {
        // Integers are counted in numbers, the rest in bytes: 3 integers are 12 bytes. The length
        // is cut to one slot below, so a larger count cannot reach into the next value.
        const size_t size = value.count * (value.type == VEV_ATTR_INTEGER ? sizeof(uint32_t) : 1);
        if (value.type == VEV_ATTR_NONE)
            return {};
        return {value.type, std::string(static_cast<const char*>(value.data), std::min(size, m_size))};
    }

private:
    std::vector<char> m_bytes;
    size_t m_size;
    size_t m_given = 0;
};

uint32_t NumberAt(const std::string& bytes, size_t offset)
{
    uint32_t number = 0;
    // Copies fewer bytes when fewer are left, and the rest of the number stays 0. An empty value
    // thus reads as 0, but an offset beyond the end would throw.
    bytes.copy(reinterpret_cast<char*>(&number), sizeof number, offset);
    return number;
}

} // namespace

std::string Value::Text() const
{
    if (type == VEV_ATTR_STRING)
        return std::string(base::TextIn(bytes));
    std::vector<std::string> elements;
    if (type == VEV_ATTR_INTEGER) {
        for (size_t offset = 0; offset < bytes.size(); offset += sizeof(uint32_t))
            elements.push_back(std::to_string(NumberAt(bytes, offset)));
    } else {
        // The bytes 10 and 255 become "0A FF"; as signed characters, those from 128 up would be
        // widened to negative numbers.
        for (const unsigned char byte : bytes)
            elements.push_back(base::Format("%02X", byte));
    }
    return base::Join(elements, " ");
}

uint32_t Value::Number() const
{
    return NumberAt(bytes, 0);
}

VEV_DVDA_QUERY MakePageQuery(const Scope& scope, uint16_t op, uint16_t count, std::string_view prefix)
{
    VEV_DVDA_QUERY query{op, scope.category, count, VEV_DVDA_CONTINUE, VEV_DVDA_CONTINUE};
    base::CopyText(query.pattern, prefix);
    return query;
}

VEV_STATUS RequestData(const Scope& scope, VEV_DVDA_QUERY& query, const VEV_DVDA_ATTR_SEL& selection,
                       const VEV_DVDA_ATTR_LIST& wanted, std::vector<Found>& found)
{
    // The records hold bare pointers into these names and into the buffers, so neither may be
    // resized or destroyed until the results are copied.
    std::vector<std::array<char, VEV_NAME_SIZE>> names(query.maxRecords);
    std::vector<VEV_DVDA_RESULT> records(query.maxRecords);
    ValueBuffers buffers(records.size() * wanted.count, wanted.maxValueSize);
    for (size_t i = 0; i < records.size(); ++i) {
        records[i].name = names[i].data();
        for (VEV_DVDA_ATTR& item : std::span(records[i].values, wanted.count))
            item.value.data = buffers.Next();
    }

    ++g_serial;
    VEV_DVDA_RECORD_LIST list{0, records.data()};
    if (const VEV_STATUS status = VevGetDvdaData(scope.session, &query, &selection, &wanted, &list))
        return status;

    records.resize(list.count);
    for (const VEV_DVDA_RESULT& record : records) {
        Found& one = found.emplace_back(Found{record.name, std::vector<Value>(wanted.count)});
        // Attributes that the reply leaves out keep the default Value, so values[i] still belongs
        // to the i-th attribute wanted.
        for (size_t i = 0; i < wanted.count && i < record.valueCount; ++i) {
            if (record.values[i].status != DVDA_ATTR_STAT_NOEXIST)
                one.values[i] = buffers.Read(record.values[i].value);
        }
    }
    return VEV_OK;
}

VEV_STATUS RequestIndex(const Scope& scope, VEV_DVDA_QUERY& query, const VEV_DVDA_ATTR_LIST& wanted,
                        std::vector<Value>& values)
{
    std::vector<VEV_ATTR_VALUE> received(query.maxRecords);
    ValueBuffers buffers(received.size(), wanted.maxValueSize);
    for (VEV_ATTR_VALUE& value : received)
        value.data = buffers.Next();

    ++g_serial;
    VEV_DVDA_INDEX index{.values = received.data()};
    if (const VEV_STATUS status = VevGetDvdaAttrIndex(scope.session, &query, &wanted, &index))
        return status;

    received.resize(index.count);
    for (const VEV_ATTR_VALUE& value : received)
        values.push_back(buffers.Read(value));
    return VEV_OK;
}

VEV_STATUS LookUp(const Scope& scope, std::string_view name, std::initializer_list<VEV_ATTR_ID> attributes,
                  std::vector<Value>& values)
{
    constexpr uint16_t kRoom = 1000;
    VEV_DVDA_ATTR_LIST wanted{kRoom, kRoom, static_cast<uint16_t>(attributes.size())};
    std::ranges::copy(attributes, wanted.attributes);
    VEV_DVDA_ATTR_SEL selection{VEV_DVDA_MATCH_EXACT, VEV_DVDA_ANY_SELECTOR};
    base::CopyText(selection.namePattern, name);
    VEV_DVDA_QUERY query = MakePageQuery(scope, VEV_DVDA_PAGE_AT_PREFIX, 1, name);

    std::vector<Found> found;
    const VEV_STATUS status = RequestData(scope, query, selection, wanted, found);
    // An empty reply with VEV_OK ends here too, so the status alone does not tell whether the
    // object was found.
    values = found.empty() ? std::vector<Value>(attributes.size()) : found.front().values;
    return status;
}

unsigned RequestSerial()
{
    return g_serial;
}

} // namespace support
