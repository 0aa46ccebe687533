// The record is always 1005 bytes: "attr" with its terminator, the number of entries, then for each entry, in the order
// of the ids, the id and the terminated string. Numbers are big-endian.
#include "lib/api/directory/attribute_store.h"
#include "lib/api/directory/records.h"

#include <cstring>

namespace api {
namespace {

constexpr size_t kRecordSize = 1005;
constexpr size_t kMostEntries = 50;
constexpr char kLiveTag[] = "attr";
constexpr char kGoneTag[] = "gone";

bool IsReserved(const VEV_ATTR_ID& id)
{
    constexpr uint32_t kLastReservedOfVendor[] = {100, 999};
    return id.vendor < std::size(kLastReservedOfVendor) && id.attribute <= kLastReservedOfVendor[id.vendor];
}

/// Terminated, and with nothing but terminators after the first.
bool IsOneString(std::string_view value)
{
    const size_t end = value.find('\0');
    return end != value.npos && value.find_first_not_of('\0', end) == value.npos;
}

VEV_ATTR_ID Successor(VEV_ATTR_ID id)
{
    if (++id.attribute == 0)
        ++id.vendor;
    return id;
}

} // namespace

Status AttributeRecord::Load()
{
    StoredRecord stored;
    const Status status =
        ReadRecord(m_owner.session, {m_owner.objectClass, VEV_RECORD_ATTRIBUTES, m_owner.name}, stored);
    if (status == VEV_DV_NOT_FOUND) {
        // Either the object has no attributes yet, or there is no such object.
        const auto complete = m_owner.objectClass == VEV_CLASS_GROUP ? VevFormatSDvGroup : VevFormatSDvName;
        return complete(m_owner.session, m_owner.name.c_str(), nullptr, nullptr);
    }
    m_stored = true;
    return status ? status : Parse(stored.bytes);
}

Status AttributeRecord::Parse(wire::ByteView bytes)
{
    if (bytes.size() != kRecordSize)
        return VEV_ATTR_BAD_RECORD;
    wire::Reader reader(bytes);
    const wire::ByteView tag = reader.TakeBytes(sizeof kLiveTag);
    if (std::ranges::equal(tag, kGoneTag))
        return VEV_ATTR_GONE;
    const auto count = reader.Read<uint32_t>();
    if (!std::ranges::equal(tag, kLiveTag) || count > kMostEntries)
        return VEV_ATTR_BAD_RECORD;
    for (uint32_t entry = 0; entry < count; ++entry) {
        std::string& value = m_values[reader.Read<VEV_ATTR_ID>()];
        value.clear();
        while (const auto c = reader.Read<char>())
            value += c;
    }
    return reader.Ok() ? VEV_OK : VEV_ATTR_BAD_RECORD;
}

Status AttributeRecord::LoadValue(const VEV_ATTR_ID& id, std::string& value)
{
    if (const Status status = Load())
        return status;
    const auto entry = m_values.find(id);
    if (entry == m_values.end())
        return VEV_ATTR_NOT_FOUND;
    value = entry->second;
    return VEV_OK;
}

Status AttributeRecord::Save()
{
    wire::Writer writer(kRecordSize);
    writer(wire::Raw(kLiveTag, sizeof kLiveTag), static_cast<uint32_t>(m_values.size()));
    for (const auto& [id, value] : m_values)
        writer(id, wire::Raw(value.c_str(), value.size() + 1));
    wire::Bytes& bytes = writer.Written();
    if (bytes.size() > kRecordSize || m_values.size() > kMostEntries)
        return VEV_ATTR_CANNOT_KEEP;
    bytes.resize(kRecordSize);

    const RecordKey key{m_owner.objectClass, VEV_RECORD_ATTRIBUTES, m_owner.name};
    const VEV_ASSOC_RECORD record = BytesRecord(bytes.data(), kRecordSize);
    return m_stored ? ReplaceRecord(m_owner.session, key, record) : AddRecord(m_owner.session, key, record);
}

Status AttributeRecord::Read(const VEV_ATTR_ID& id, Transfer& transfer, char* buffer)
{
    if (transfer.count == 0) {
        transfer.flags = 0;
        return VEV_OK;
    }
    std::string value;
    if (const Status status = LoadValue(id, value))
        return status;
    if (transfer.offset != 0 && transfer.type != VEV_ATTR_STRING)
        return VEV_ATTR_WRONG_TYPE;
    if (transfer.offset > value.size())
        return VEV_ATTR_BAD_OFFSET;

    Convert(m_owner.session, Conversion::FromPc, value.data());
    const uint32_t rest = value.size() + 1 - transfer.offset;
    const uint32_t count = std::min(rest, transfer.count);
    std::memcpy(buffer, value.c_str() + transfer.offset, count);
    transfer = {VEV_ATTR_STRING, transfer.offset + count, count, count < rest ? VEV_ATTR_MORE : 0u};
    return VEV_OK;
}

Status AttributeRecord::Write(const VEV_ATTR_ID& id, Transfer& transfer, const char* buffer)
{
    if (IsReserved(id))
        return VEV_ATTR_RESERVED;
    if (transfer.type != VEV_ATTR_STRING || transfer.offset != 0 || !IsOneString({buffer, transfer.count}))
        return VEV_ATTR_CANNOT_KEEP;
    if (const Status status = Load())
        return status;
    std::string& value = m_values[id] = buffer;
    Convert(m_owner.session, Conversion::ToPc, value.data());
    if (const Status status = Save())
        return status;
    transfer.offset += transfer.count;
    return VEV_OK;
}

Status AttributeRecord::Delete(const VEV_ATTR_ID& id)
{
    if (const Status status = Load())
        return status;
    return m_values.erase(id) ? Save() : VEV_ATTR_NOT_FOUND;
}

Status AttributeRecord::Describe(const VEV_ATTR_ID& id, VEV_ATTR_INFO& info)
{
    std::string value;
    if (const Status status = LoadValue(id, value))
        return status;
    info.type = VEV_ATTR_STRING;
    info.size = info.count = value.size() + 1;
    return VEV_OK;
}

Status AttributeRecord::List(Scan& scan)
{
    if (scan.ids.empty())
        return VEV_OK;
    if (const Status status = Load())
        return status;
    size_t found = 0;
    auto entry = m_values.lower_bound(std::max(scan.lowest, scan.cursor));
    for (; entry != m_values.end() && entry->first <= scan.highest && found < scan.ids.size(); ++entry)
        scan.ids[found++] = entry->first;
    scan.ids = scan.ids.first(found);
    scan.cursor = found ? Successor(scan.ids.back()) : VEV_ATTR_ID{};
    return VEV_OK;
}

} // namespace api
