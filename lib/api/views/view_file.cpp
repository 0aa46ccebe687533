#include "lib/api/views/view_file.h"

#include "lib/api/views/collation.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <utility>

namespace api {
namespace {

constexpr uint32_t kMagic = 0x12345678;
constexpr uint32_t kVersion = 1;
constexpr uint32_t kNumberSize = 4;

// The header
constexpr size_t kVersionAt = 4;
constexpr size_t kFilterCountAt = 8;
constexpr size_t kFilterTableAt = 12;
constexpr size_t kAttributeAreaStartAt = 28;
constexpr size_t kAttributeAreaEndAt = 36;
constexpr size_t kHistoryTimeAt = 40;
constexpr size_t kHistoryAuthorAt = 44;

constexpr uint32_t kFilterSize = 24;
constexpr uint32_t kFilterCollectionsAt = 16;
constexpr uint32_t kCollectionSize = 8;
constexpr uint32_t kAttributeSize = 12;

constexpr uint32_t kHundredPercent = 100;

uint8_t ReverseBits(uint8_t byte)
{
    uint8_t reversed = 0;
    for (int bit = 0; bit < 8; ++bit)
        reversed = reversed << 1 | (byte >> bit & 1);
    return reversed;
}

uint32_t IndexAt(uint16_t percent, uint32_t total)
{
    return uint64_t{percent} * (total - 1) / kHundredPercent;
}

uint16_t PercentAt(uint32_t index, uint32_t total)
{
    return uint64_t{index} * kHundredPercent / (total - 1);
}

/// The first index of the page that a request moves to, and the most records it can hold; nothing at the list's ends.
std::optional<std::pair<uint32_t, uint32_t>> Move(const VEV_AVD_LIST& request)
{
    const uint32_t total = request.total;
    if (total == 0)
        return std::nullopt;
    if (request.mode == VEV_AVD_FORWARD) {
        const bool continues = request.startPosition > kHundredPercent;
        if (continues && request.last >= total - 1)
            return std::nullopt;
        const uint32_t first = continues ? request.last + 1 : IndexAt(request.startPosition, total);
        return std::pair(first, total - first);
    }
    const bool continues = request.endPosition > kHundredPercent;
    if (continues && request.first == 0)
        return std::nullopt;
    const uint32_t end = continues ? request.first : IndexAt(request.endPosition, total) + 1;
    const uint32_t count = std::min<uint32_t>(request.count, continues ? end : total);
    return std::pair(end - std::min(end, count), count);
}

void SetPage(VEV_AVD_LIST& request, uint32_t first, uint32_t available)
{
    request.count = std::min<uint32_t>(request.count, available);
    request.first = first;
    request.last = first + request.count - 1;
    request.startPosition = request.total < 2 ? 0 : PercentAt(request.first, request.total);
    request.endPosition = request.total < 2 ? kHundredPercent : PercentAt(request.last, request.total);
}

enum class Fit {
    None,
    General, ///< will do when no filter fits exactly
    Exact,
};

Fit FitOf(uint32_t way, const VEV_AVD_FILTER& filter, const VEV_AVD_FILTER& key)
{
    if (way == VEV_AVD_BY_NAME)
        return Collate(filter.name, base::TextIn(key.name)) == 0 ? Fit::Exact : Fit::None;
    if (way == VEV_AVD_BY_VIEW_CLASS)
        return filter.viewClass != key.viewClass ? Fit::None : filter.subtype == 0 ? Fit::Exact : Fit::General;
    if (filter.type != key.type)
        return Fit::None;
    return filter.subtype == key.subtype ? Fit::Exact : filter.subtype == 0 ? Fit::General : Fit::None;
}

} // namespace

Status ViewFile::Load(std::string content, size_t textLimit)
{
    m_content = std::move(content);
    m_textLimit = textLimit;
    if (m_content.size() < kNumberSize)
        return VEV_AVD_READ_FAILED;
    if (!LearnArrangement())
        return VEV_AVD_NOT_A_VIEW_FILE;
    if (Number(kVersionAt) != kVersion)
        return Finish(VEV_AVD_BAD_VERSION);
    m_filters = {Number(kFilterTableAt), Number(kFilterCountAt), kFilterSize};
    m_attributeAreaStart = Number(kAttributeAreaStartAt);
    m_attributeAreaEnd = Number(kAttributeAreaEndAt);
    return Finish(VEV_OK);
}

Status ViewFile::History(uint32_t& time, std::string_view& author)
{
    time = Number(kHistoryTimeAt);
    author = Text(kHistoryAuthorAt);
    return Finish(VEV_OK);
}

Status ViewFile::Filters(VEV_AVD_LIST& request, VEV_AVD_FILTER* filters)
{
    return Finish(Page(request, m_filters, filters));
}

Status ViewFile::Collections(VEV_AVD_LIST& request, uint32_t filterIndex, VEV_AVD_COLLECTION* collections)
{
    return Finish(Page(request, CollectionsOf(filterIndex), collections));
}

Status ViewFile::Attributes(VEV_AVD_LIST& request, uint32_t collectionKey, VEV_AVD_ATTR* attributes)
{
    if (collectionKey < m_attributeAreaStart || uint64_t{collectionKey} + kNumberSize > m_attributeAreaEnd)
        return VEV_AVD_BAD_ARGUMENT;
    return Finish(Page(request, AttributesOf(collectionKey), attributes));
}

Status ViewFile::MapFilter(uint32_t way, VEV_AVD_FILTER& filter)
{
    if (way > VEV_AVD_BY_INDEX)
        return VEV_AVD_BAD_MODE;
    if (way == VEV_AVD_BY_INDEX) {
        if (filter.index >= m_filters.count)
            return VEV_AVD_NOT_FOUND;
        Read(m_filters, filter.index, filter);
        return Finish(VEV_OK);
    }

    const VEV_AVD_FILTER key = filter;
    Status status = VEV_AVD_NOT_FOUND;
    for (uint32_t index = 0; index < m_filters.count && !m_readFailed; ++index) {
        VEV_AVD_FILTER candidate{};
        Read(m_filters, index, candidate);
        const Fit fit = FitOf(way, candidate, key);
        if (fit == Fit::None)
            continue;
        filter = candidate;
        if (fit == Fit::Exact)
            return Finish(VEV_OK);
        status = way == VEV_AVD_BY_TYPE ? VEV_AVD_GENERAL_MATCH : VEV_OK;
    }
    return Finish(status);
}

Status ViewFile::MapAttribute(uint32_t way, uint32_t filterIndex, VEV_AVD_ATTR& attribute)
{
    if (way != VEV_AVD_BY_NAME && way != VEV_AVD_BY_NUMBERS)
        return VEV_AVD_BAD_MODE;
    const Table collections = CollectionsOf(filterIndex).value_or(Table{});
    for (uint32_t index = 0; index < collections.count && !m_readFailed; ++index) {
        if (const auto found = FindAttribute(AttributesOf(Number(collections.At(index))), way, attribute)) {
            attribute = *found;
            return Finish(VEV_OK);
        }
    }
    return Finish(VEV_AVD_NOT_FOUND);
}

bool ViewFile::LearnArrangement()
{
    const std::string_view magic(m_content.data(), kNumberSize);
    for (size_t index = 0; index < kNumberSize; ++index) {
        const auto plain = static_cast<uint8_t>(kMagic >> 8 * index);
        const char forms[] = {static_cast<char>(plain), static_cast<char>(ReverseBits(plain))};
        const size_t position = magic.find_first_of(std::string_view(forms, sizeof forms));
        if (position == magic.npos)
            return false;
        m_arrangement[index] = {position, magic[position] != forms[0]};
    }
    return true;
}

uint32_t ViewFile::Number(uint64_t offset)
{
    if (offset + kNumberSize > m_content.size()) {
        m_readFailed = true;
        return 0;
    }
    uint32_t number = 0;
    for (size_t index = 0; index < kNumberSize; ++index) {
        const auto [position, reversed] = m_arrangement[index];
        const auto byte = static_cast<uint8_t>(m_content[offset + position]);
        number |= uint32_t{reversed ? ReverseBits(byte) : byte} << 8 * index;
    }
    return number;
}

std::string_view ViewFile::Text(uint64_t offset)
{
    const auto room = std::string_view(m_content).substr(std::min<uint64_t>(offset, m_content.size()), m_textLimit);
    const size_t length = room.find('\0');
    if (length == room.npos) {
        m_readFailed = true;
        return {};
    }
    return room.substr(0, length);
}

std::string_view ViewFile::NameAt(const Table& table, uint32_t index)
{
    return Text(Number(table.At(index) + table.recordSize - kNumberSize));
}

Status ViewFile::Finish(Status status)
{
    return std::exchange(m_readFailed, false) ? VEV_AVD_READ_FAILED : status;
}

std::optional<ViewFile::Table> ViewFile::CollectionsOf(uint32_t filterIndex)
{
    const auto listAt = [&](uint64_t offset) { return Table{offset + kNumberSize, Number(offset), kCollectionSize}; };
    const bool all = filterIndex == VEV_AVD_ALL_FILTERS;
    const uint32_t index = all ? m_filters.count - 1 : filterIndex;
    if (index >= m_filters.count)
        return std::nullopt;
    const Table own = listAt(Number(m_filters.At(index) + kFilterCollectionsAt));
    // The list of all collections follows the last filter's.
    return all ? listAt(own.At(own.count)) : own;
}

ViewFile::Table ViewFile::AttributesOf(uint32_t collectionKey)
{
    const uint64_t countAt = uint64_t{collectionKey} + kNumberSize;
    return {countAt + kNumberSize, Number(countAt), kAttributeSize};
}

void ViewFile::Read(const Table& table, uint32_t index, VEV_AVD_FILTER& filter)
{
    const auto field = [&](uint32_t number) { return Number(table.At(index) + number * kNumberSize); };
    filter = {.name = {}, .index = field(0), .type = field(1), .subtype = field(2), .viewClass = field(3)};
    base::CopyText(filter.name, NameAt(table, index));
}

void ViewFile::Read(const Table& table, uint32_t index, VEV_AVD_COLLECTION& collection)
{
    collection = {.name = {}, .key = Number(table.At(index))};
    base::CopyText(collection.name, NameAt(table, index));
}

void ViewFile::Read(const Table& table, uint32_t index, VEV_AVD_ATTR& attribute)
{
    attribute = {.name = {}, .vendor = Number(table.At(index)), .attribute = Number(table.At(index) + kNumberSize)};
    base::CopyText(attribute.name, NameAt(table, index));
}

template <typename Record>
Status ViewFile::Page(VEV_AVD_LIST& request, const std::optional<Table>& chosen, Record* records)
{
    const uint16_t mode = request.mode;
    const bool moves = mode == VEV_AVD_FORWARD || mode == VEV_AVD_BACKWARD;
    const bool chooses = mode == VEV_AVD_FIRST_PAGE || mode == VEV_AVD_LAST_PAGE || mode == VEV_AVD_FROM_NAME;
    if (chooses) {
        if (!chosen)
            return VEV_AVD_NOT_FOUND;
        request.total = chosen->count;
        request.recordSize = chosen->recordSize;
        request.recordsOffset = chosen->offset;
        request.outputSize = sizeof(Record);
        request.nameOffset = chosen->recordSize - kNumberSize;
    }
    if (request.count == 0)
        return VEV_OK;

    const Table table{request.recordsOffset, request.total, request.recordSize};
    if (chooses) {
        uint32_t first = 0;
        if (mode == VEV_AVD_LAST_PAGE)
            first = table.count - std::min<uint32_t>(request.count, table.count);
        else if (mode == VEV_AVD_FROM_NAME)
            first = FirstNotBelow(table, base::TextIn(request.name));
        SetPage(request, first, table.count - first);
    } else if (!moves) {
        return VEV_AVD_BAD_MODE;
    } else if (const auto page = Move(request)) {
        SetPage(request, page->first, page->second);
    } else {
        request.count = 0;
    }

    for (uint32_t index = 0; index < request.count && !m_readFailed; ++index)
        Read(table, request.first + index, records[index]);
    return VEV_OK;
}

uint32_t ViewFile::FirstNotBelow(const Table& table, std::string_view name)
{
    uint32_t index = 0;
    while (index < table.count && Collate(NameAt(table, index), name) < 0 && !m_readFailed)
        ++index;
    return index;
}

std::optional<VEV_AVD_ATTR> ViewFile::FindAttribute(const Table& attributes, uint32_t way, const VEV_AVD_ATTR& key)
{
    for (uint32_t index = 0; index < attributes.count && !m_readFailed; ++index) {
        VEV_AVD_ATTR candidate{};
        Read(attributes, index, candidate);
        if (way == VEV_AVD_BY_NUMBERS) {
            if (candidate.vendor == key.vendor && candidate.attribute == key.attribute)
                return candidate;
        } else if (const int order = Collate(candidate.name, base::TextIn(key.name)); order >= 0) {
            return order == 0 ? std::optional(candidate) : std::nullopt;
        }
    }
    return std::nullopt;
}

} // namespace api
