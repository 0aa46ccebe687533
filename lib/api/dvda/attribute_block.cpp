/*
 * Keeps a sorted table of typed values and their bytes inside a caller's buffer, behind a head at
 * its start. Add puts a value into the gap between table and data, Compact closes that gap to give
 * the file form, and Load reads this form back. The stored size tells the two layouts apart and
 * DataEnd derives the end of the data from it, so data must be moved before the size is changed. A
 * buffer of unknown content must pass IsSound first.
 */
#include "lib/api/dvda/attribute_block.h"

#include "lib/api/directory/attribute_fields.h"

#include <cstring>

namespace api {
namespace {

std::pair<uint32_t, uint32_t> KeyOf(const AttributeBlock::Entry& entry)
{
    return {uint32_t{entry.vendor}, uint32_t{entry.attribute}};
}

} // namespace

uint32_t AttributeBlock::Entry::DataSize() const
{
    return type == VEV_ATTR_NONE ? 0 : count * ElementSize(type);
}

AttributeBlock AttributeBlock::Initialize(void* buffer, uint32_t size)
{
    AttributeBlock block(buffer);
    block.m_head = {.capacity = size - sizeof(Head::capacity), .dataStart = 0, .totals = {0, sizeof(Totals)}};
    block.m_head.dataStart = block.AreaSize();
    return block;
}

bool AttributeBlock::IsSound() const
{
    if (m_head.capacity < VEV_DA_MIN_BLOCK_SIZE - sizeof m_head.capacity || m_head.totals.size < sizeof(Totals))
        return false;
    const uint32_t start = m_head.dataStart;
    const uint32_t end = DataEnd();
    // The product is taken in 64 bits because a count of 0x0CCCCCCD times 20 bytes would wrap to 4
    // in 32 bits and pass.
    if (uint64_t{m_head.totals.count} * sizeof(Entry) > start || start > end || end > AreaSize())
        return false;
    return std::ranges::all_of(Entries(), [&](const Entry& entry) {
        const uint32_t size = entry.DataSize();
        return size == 0 || (entry.dataOffset >= start && uint64_t{entry.dataOffset} + size <= end);
    });
}

std::span<AttributeBlock::Entry> AttributeBlock::Entries() const
{
    return {reinterpret_cast<Entry*>(Area()), m_head.totals.count};
}

wire::ByteView AttributeBlock::DataOf(const Entry& entry) const
{
    const uint32_t size = entry.DataSize();
    return size == 0 ? wire::ByteView() : wire::ByteView(Area() + entry.dataOffset, size);
}

bool AttributeBlock::Holds(uint32_t vendor, uint32_t attribute) const
{
    return std::ranges::binary_search(Entries(), std::pair(vendor, attribute), {}, KeyOf);
}

Status AttributeBlock::Add(Entry entry, wire::ByteView data)
{
    if (entry.DataSize() > VEV_DA_MAX_VALUE_SIZE)
        return VEV_DA_BAD_ARGUMENT;
    if (entry.type > VEV_ATTR_LAST_TYPE)
        return VEV_DA_DAMAGED;
    // Brings a compacted block back to the filling layout: with an area of 100 bytes and data from
    // 40 to 48, the data move to 92 and the offsets grow by 52. A block still being filled moves
    // by nothing.
    MoveData(AreaSize() - (DataEnd() - m_head.dataStart));
    m_head.totals.size = sizeof(Totals);

    const uint32_t padded = PadToWord(data.size());
    if (m_head.dataStart - Entries().size_bytes() < sizeof entry + padded)
        return VEV_DA_NO_ROOM;
    m_head.dataStart -= padded;
    entry.dataOffset = m_head.dataStart;
    // Clears the padding too, so that no earlier bytes of the buffer reach the file.
    std::memset(Area() + entry.dataOffset, 0, padded);
    std::ranges::copy(data, Area() + entry.dataOffset);

    // The index is taken before the count grows, while the span holds only finished entries. An
    // equal key goes after those already there.
    const size_t place = std::ranges::upper_bound(Entries(), KeyOf(entry), {}, KeyOf) - Entries().begin();
    ++m_head.totals.count;
    const auto later = Entries().subspan(place);
    std::shift_right(later.begin(), later.end(), 1);
    later.front() = entry;
    return VEV_OK;
}

wire::ByteView AttributeBlock::Compact()
{
    if (!Entries().empty()) {
        const uint32_t dataSize = DataEnd() - m_head.dataStart;
        MoveData(Entries().size_bytes());
        m_head.totals.size = sizeof(Totals) + m_head.dataStart + dataSize;
    }
    return {BytesOf(m_head.totals).data(), m_head.totals.size};
}

Status AttributeBlock::Load(const Storage& storage, uint32_t offset)
{
    Totals totals{};
    if (storage.Read(offset, BytesOf(totals)) != sizeof totals)
        return VEV_DA_FAILED;
    if (totals.size == sizeof totals)
        return totals.count == 0 ? VEV_OK : VEV_DA_FAILED;
    if (totals.size < sizeof totals)
        return VEV_DA_DAMAGED;
    const uint32_t rest = totals.size - sizeof totals;
    if (rest > AreaSize())
        return VEV_DA_NO_ROOM;
    if (storage.Read(offset + sizeof totals, {Area(), rest}) != rest)
        return VEV_DA_FAILED;

    const Head empty = m_head;
    m_head.totals = totals;
    // The file does not store this offset. A product that wraps is caught by IsSound, which
    // compares the 64-bit one with it.
    m_head.dataStart = totals.count * sizeof(Entry);
    if (IsSound())
        return VEV_OK;
    m_head = empty;
    return VEV_DA_DAMAGED;
}

uint32_t AttributeBlock::DataEnd() const
{
    return m_head.totals.size == sizeof(Totals) ? AreaSize() : m_head.totals.size - sizeof(Totals);
}

void AttributeBlock::MoveData(uint32_t start)
{
    std::memmove(Area() + start, Area() + m_head.dataStart, DataEnd() - m_head.dataStart);
    // For a move down the difference wraps as an unsigned number, and adding it still gives the
    // right offset.
    for (Entry& entry : Entries())
        entry.dataOffset += start - m_head.dataStart;
    m_head.dataStart = start;
}

} // namespace api
