#include "modules/framework/service/service_doc.h"

#include <ranges>

namespace modules {
namespace {

/// Where a server keeps the record: the entries fill the attributes that follow the header's.
struct Placement {
    VEV_ATTR_ID header;
    size_t entriesPerAttribute;
    size_t mostEntries;

    VEV_ATTR_ID AttributeOf(size_t entry) const
    {
        return {header.vendor, header.attribute + 1 + entry / entriesPerAttribute};
    }
};

constexpr Placement kInPieces{{1, 730}, 5, 10};
constexpr Placement kInOneValue{{1, 752}, SIZE_MAX, SIZE_MAX};

const Placement& PlacementOn(CZelServiceDoc& document)
{
    return document.UseConfigARs() ? kInPieces : kInOneValue;
}

InfoEntry NewEntry(std::string_view name, InfoKind kind, bool isOwnServer)
{
    InfoEntry entry{.kind = kind};
    base::CopyText(entry.name, name);
    if (kind == InfoKind::InclusionNames)
        entry.classes = InfoEntry::kUsersOnly;
    if (isOwnServer) {
        entry.remote = 0;
        entry.flags &= ~InfoEntry::kOtherServer;
    }
    return entry;
}

} // namespace

Status CZelServiceDoc::ReadControlHeader(ControlHeader& header)
{
    const Placement& placement = PlacementOn(*this);
    uint32_t size = sizeof header;
    if (const Status status = ReadBytes(placement.header, &header, size))
        return status;
    const bool isValid = header.magic == ControlHeader::kMagic && header.entryCount <= placement.mostEntries;
    return m_result = isValid ? VEV_OK : kBadControlRecord;
}

Status CZelServiceDoc::ReadInfoEntries(VEV_ATTR_ID id, size_t most)
{
    // The header's count alone must not decide how much memory is taken.
    uint32_t type = 0, size = 0, count = 0;
    if (!Succeeded(
            VevGetSDvAttrInfo(GetDvSession(), m_serviceName.c_str(), VEV_CLASS_SERVICE, &id, &type, &size, &count)))
        return m_result;
    if (type != VEV_ATTR_BINARY)
        return m_result = kBadControlRecord;

    std::vector<InfoEntry> entries(std::min(most, size / sizeof(InfoEntry)));
    size = std::span(entries).size_bytes();
    if (const Status status = entries.empty() ? VEV_OK : ReadBytes(id, entries.data(), size))
        return status;
    entries.resize(std::min(entries.size(), size / sizeof(InfoEntry)));
    m_infoEntries.insert(m_infoEntries.end(), entries.begin(), entries.end());
    return VEV_OK;
}

Status CZelServiceDoc::ControlArReader()
{
    const Placement& placement = PlacementOn(*this);
    ControlHeader header;
    Status status = ReadControlHeader(header);
    for (size_t first = 0; status == VEV_OK && first < header.entryCount; first += placement.entriesPerAttribute) {
        status = ReadInfoEntries(placement.AttributeOf(first),
                                 std::min(placement.entriesPerAttribute, header.entryCount - first));
        // The header counts them, so they are missing.
        if (IsNothingStored(status))
            status = m_result = kBadControlRecord;
    }
    m_controlReadFailure = IsNothingStored(status) ? VEV_OK : status;
    return status;
}

Status CZelServiceDoc::ControlArUpdate()
{
    if (!Succeeded(m_controlReadFailure))
        return m_controlReadFailure;
    const Placement& placement = PlacementOn(*this);
    if (m_infoEntries.size() > placement.mostEntries)
        return m_result = kControlRecordFull;
    ControlHeader header;
    if (const Status status = ReadControlHeader(header); status && !IsNothingStored(status))
        return status;

    header.magic = ControlHeader::kMagic;
    header.version = ControlHeader::kVersion;
    header.entryCount = m_infoEntries.size();
    for (size_t first = 0; first < header.entryCount; first += placement.entriesPerAttribute) {
        const size_t count = std::min(placement.entriesPerAttribute, header.entryCount - first);
        if (WriteBytes(placement.AttributeOf(first), &m_infoEntries[first], count * sizeof(InfoEntry)) != VEV_OK)
            return m_result;
    }
    // Last, so that after a failure it does not count entries that are missing.
    return WriteBytes(placement.header, &header, sizeof header);
}

const InfoEntry* CZelServiceDoc::GetInfoEntry(size_t index) const
{
    const bool exists = index < m_infoEntries.size() && !(m_infoEntries[index].flags & InfoEntry::kRemoved);
    return exists ? &m_infoEntries[index] : nullptr;
}

Status CZelServiceDoc::UpdateInfoEntry(const std::string& name, InfoKind kind, InfoOperation operation)
{
    const bool adds = operation == InfoOperation::Add;
    for (InfoEntry& entry : m_infoEntries | std::views::reverse) {
        if (entry.kind == kind && base::TextIn(entry.name) == name) {
            entry.flags = adds ? entry.flags & ~InfoEntry::kRemoved : entry.flags | InfoEntry::kRemoved;
            return VEV_OK;
        }
    }
    if (!adds)
        return VEV_OK;
    if (m_infoEntries.size() >= PlacementOn(*this).mostEntries)
        return kControlRecordFull;
    m_infoEntries.push_back(NewEntry(name, kind, base::EqualsNoCase(name, GetServerName())));
    return VEV_OK;
}

Status CZelServiceDoc::AddInfoEntryDV(const std::string& name)
{
    return UpdateInfoEntry(name, InfoKind::DirectoryNames, InfoOperation::Add);
}

Status CZelServiceDoc::AddInfoEntryIN(const std::string& name)
{
    return UpdateInfoEntry(name, InfoKind::InclusionNames, InfoOperation::Add);
}

std::pair<Status, Status> CZelServiceDoc::ModifyInfoEntry(const std::string& name, bool directory, bool inclusion)
{
    const auto update = [&](InfoKind kind, bool wanted) {
        return UpdateInfoEntry(name, kind, wanted ? InfoOperation::Add : InfoOperation::Remove);
    };
    return {update(InfoKind::DirectoryNames, directory), update(InfoKind::InclusionNames, inclusion)};
}

} // namespace modules
