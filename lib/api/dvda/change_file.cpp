/*
 * Reads and edits a linked list of records in a file, where records and blocks are found by their
 * byte offsets. Lookups walk from the header's first entry through Next and ReadEntry; Put and
 * Attach write new blocks and records at the end of the file and then change the links that lead
 * to them. The header copy is shared with the caller, and ReadHeader has to fill it first, because
 * it supplies the ends of the list, the default values and the header size.
 */
#include "lib/api/dvda/change_file.h"

#include <cstring>

namespace api {
namespace {

constexpr uint32_t kOldHeaderSize = offsetof(ChangeHeader, lastEntry);
constexpr uint32_t kShortestRecord = 20;
constexpr uint32_t kLongestRecord = sizeof(ChangeEntry::Links) + sizeof(ChangeEntry::Values) + VEV_NAME_SIZE;

bool IsEnd(uint32_t offset)
{
    // Zero and offsets from 0x80000000 up both end the list.
    return static_cast<int32_t>(offset) <= 0;
}

bool IsLiveWithKey(const ChangeEntry& entry, std::string_view name, uint32_t value)
{
    const auto& links = entry.links;
    return !(links.flags & VEV_DA_ENTRY_DELETED) && entry.name == name &&
           (!(links.flags & VEV_DA_ENTRY_KEYED) || links.value == value);
}

} // namespace

Status ChangeFile::ReadHeader()
{
    const size_t size = m_storage.Read(0, BytesOf(m_header)).value_or(0);
    if (size < kOldHeaderSize)
        return VEV_DA_DAMAGED;
    if (m_header.version > ChangeHeader::kVersion)
        return VEV_DA_BAD_VERSION;
    if (m_header.magic != ChangeHeader::kMagic || size < HeaderSize())
        return VEV_DA_DAMAGED;
    // An old header is 40 bytes long, so the 44 bytes read may end with the start of a record,
    // which is no offset.
    if (HeaderSize() == kOldHeaderSize)
        m_header.lastEntry = kNoOffset;
    return VEV_OK;
}

Status ChangeFile::WriteHeader()
{
    // All 44 bytes are written, so the header must be of the current version; with an older one
    // the last four would fall on what follows it.
    return Write(0, BytesOf(m_header));
}

Status ChangeFile::ReadEntry(uint32_t offset, ChangeEntry& entry) const
{
    std::array<uint8_t, kLongestRecord> record{};
    const size_t size = offset < HeaderSize() ? 0 : m_storage.Read(offset, record).value_or(0);
    if (size < kShortestRecord)
        return VEV_DA_DAMAGED;

    entry.offset = offset;
    std::memcpy(&entry.links, record.data(), sizeof entry.links);
    size_t nameAt = sizeof entry.links;
    entry.values = {.first = m_header.defaultFirst, .third = m_header.defaultThird, .second = m_header.defaultSecond};
    if (entry.links.flags & VEV_DA_ENTRY_LONG_FORM) {
        std::memcpy(&entry.values, &record[nameAt], sizeof entry.values);
        nameAt += sizeof entry.values;
    }

    const std::string_view text(reinterpret_cast<const char*>(record.data()), size);
    // The search ends with the bytes that were read, not with the zeros behind them, so a name cut
    // off by the end of the file counts as damage.
    const size_t nameEnd = text.find('\0', nameAt);
    if (nameEnd == text.npos)
        return VEV_DA_DAMAGED;
    entry.name = text.substr(nameAt, nameEnd - nameAt);
    return VEV_OK;
}

Status ChangeFile::Next(ChangeCursor& cursor, ChangeEntry& entry) const
{
    if (IsEnd(cursor.next))
        return VEV_DA_NO_ENTRY;
    // A file of 200 bytes has room for at most 10 records, so an eleventh step means that the list
    // repeats itself.
    if (cursor.steps >= m_storage.Size() / kShortestRecord)
        return VEV_DA_DAMAGED;
    if (const Status status = ReadEntry(cursor.next, entry))
        return status;
    cursor = {entry.links.next, cursor.steps + 1};
    return VEV_OK;
}

Status ChangeFile::Find(std::string_view name, uint32_t value, ChangeEntry& entry) const
{
    const uint32_t size = m_storage.Size();
    for (ChangeCursor cursor{m_header.firstEntry}; cursor.next < size;) {
        if (const Status status = Next(cursor, entry))
            return status;
        if (IsLiveWithKey(entry, name, value))
            return VEV_OK;
    }
    return VEV_DA_NO_ENTRY;
}

Status ChangeFile::LoadBlock(uint32_t offset, AttributeBlock& block) const
{
    return offset < m_storage.Size() ? block.Load(m_storage, offset) : VEV_OK;
}

Status ChangeFile::Put(ChangeEntry& entry, AttributeBlock* block)
{
    const uint32_t flags = entry.links.flags;
    ChangeEntry old;
    // Appending skips the search, so a second entry of the same key can arise.
    const Status search = flags & VEV_DA_ENTRY_APPEND ? VEV_DA_NO_ENTRY : Find(entry.name, entry.links.value, old);
    if (search != VEV_OK && search != VEV_DA_NO_ENTRY)
        return search;
    const bool exists = search == VEV_OK;

    // Deletion only sets a flag in the stored links. Without a match, the code below appends the
    // entry with its deleted flag.
    if (exists && (flags & VEV_DA_ENTRY_DELETED)) {
        old.links.flags |= VEV_DA_ENTRY_DELETED;
        entry.offset = old.offset;
        return WriteLinks(old);
    }
    if (const Status status = block ? AppendBlock(*block, entry) : VEV_OK)
        return status;
    if (!exists)
        return AppendEntry(entry);
    entry.offset = old.offset;
    // The name is as long as the old one, so the record fits in its place. The old block is not
    // carried over.
    entry.links.next = old.links.next;
    return WriteEntry(entry);
}

Status ChangeFile::Attach(ChangeEntry entry, AttributeBlock& block)
{
    if (entry.links.block != kNoOffset)
        return VEV_DA_BAD_ARGUMENT;
    if (const Status status = AppendBlock(block, entry))
        return status;
    return entry.links.block == kNoOffset ? VEV_OK : WriteLinks(entry);
}

uint32_t ChangeFile::HeaderSize() const
{
    return m_header.version < ChangeHeader::kVersion ? kOldHeaderSize : sizeof m_header;
}

Status ChangeFile::Write(uint32_t offset, wire::ByteView bytes)
{
    wire::Bytes padded(bytes.begin(), bytes.end());
    padded.resize(PadToWord(bytes.size()));
    return m_storage.Write(offset, padded) ? VEV_OK : VEV_DA_FAILED;
}

Status ChangeFile::WriteLinks(const ChangeEntry& entry)
{
    return Write(entry.offset, BytesOf(entry.links));
}

// Writes the short form alone, so the entry's values are not stored and read back as the header's
// defaults. A name of three letters takes 16 + 3 + 1 = 20 bytes.
Status ChangeFile::WriteEntry(const ChangeEntry& entry)
{
    struct ShortRecord {
        ChangeEntry::Links links;
        char name[VEV_NAME_SIZE];
    } record{entry.links, {}};
    base::CopyText(record.name, entry.name);
    return Write(entry.offset, BytesOf(record).first(sizeof record.links + entry.name.size() + 1));
}

Status ChangeFile::AppendBlock(AttributeBlock& block, ChangeEntry& owner)
{
    if (block.Entries().empty())
        return VEV_OK;
    owner.links.block = End();
    return Write(owner.links.block, block.Compact());
}

Status ChangeFile::AppendEntry(ChangeEntry& entry)
{
    const bool first = IsEnd(m_header.firstEntry);
    ChangeEntry previous;
    if (const Status status = first ? VEV_OK : ReadEntry(m_header.lastEntry, previous))
        return status;

    entry.offset = End();
    entry.links.next = kNoOffset;
    // The record is written before anything points to it; the previous link and the header follow,
    // so a failure here leaves the list as it was.
    if (const Status status = WriteEntry(entry))
        return status;
    previous.links.next = entry.offset;
    if (const Status status = first ? VEV_OK : WriteLinks(previous))
        return status;

    m_header.lastEntry = entry.offset;
    if (first)
        m_header.firstEntry = entry.offset;
    return WriteHeader();
}

} // namespace api
