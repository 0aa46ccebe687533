#include "modules/dvda/document/dvda_doc.h"

#include "modules/dvda/resource.h"
#include "orvex/rpc.h"
#include "orvex/servers.h"
#include "platform/appfw/texts.h"

namespace dvda {
namespace {

constexpr VEV_ATTR_ID kConfigAttribute{1, 750};
constexpr VEV_ATTR_ID kServerListAttribute{1, 751};
constexpr VEV_ATTR_ID kOldServerListAttribute{1, 725};

constexpr uint16_t kFirstConfigRecord = 701;
constexpr uint16_t kConfigRecords = 3;
constexpr uint16_t kDisplayRecord = 710;
constexpr uint16_t kLocationRecord = 742;

constexpr std::pair<uint16_t, AttributeUse> kCollectionRecords[] = {
    {720, {}}, {740, {.display = true}}, {741, {.index = true}}};

} // namespace

std::string CZelDVDADoc::GetType() const
{
    constexpr int16_t kOutOfSequence = 1986;
    switch (const int16_t kind = GetProgCat()) {
    case modules::category::kAssistance:
        return appfw::LoadText(IDS_DESCRIPTION);
    case modules::category::kLdap:
        return appfw::LoadText(IDS_DVDA_TYPE_LDAP);
    case kOutOfSequence:
        return appfw::LoadText(IDS_DVDA_TYPE_1986);
    default:
        return kind > 0 && IDS_FIRST_TYPE + kind < IDS_DVDA_TYPE_LDAP ? appfw::LoadText(IDS_FIRST_TYPE + kind) : "";
    }
}

Status CZelDVDADoc::ReadConfigText(std::string& text)
{
    if (!UseConfigARs())
        return ReadAttribute(kConfigAttribute, VEV_ATTR_BINARY, text);
    for (uint16_t index = 0; index < kConfigRecords; ++index) {
        std::string piece;
        if (const Status status = ReadRecord(kFirstConfigRecord + index, piece); status || piece.empty())
            return status;
        text += piece;
    }
    return VEV_OK;
}

void CZelDVDADoc::ReadDvdaConfig()
{
    std::string text;
    m_configStatus = SettleStorage();
    if (m_configStatus == VEV_OK)
        m_configStatus = ReadConfigText(text);
    m_config = ParseConfiguration(m_configStatus == VEV_OK ? text : "");
}

Status CZelDVDADoc::WriteConfigRecords(const std::string& text)
{
    // A full budget leaves no room for the second of the two closing zeros, which the service does without.
    if (text.size() - 1 > kConfigRecords * kRecordSize)
        return VEV_DV_RECORD_TOO_LONG;
    std::vector<Record> pieces;
    uint16_t index = 0;
    for (; index < kConfigRecords && index * kRecordSize < text.size(); ++index)
        pieces.push_back(
            {static_cast<uint16_t>(kFirstConfigRecord + index), text.substr(index * kRecordSize, kRecordSize)});
    if (const Status status = WriteRecords(pieces))
        return status;

    // Should one stay behind, it follows the text's end and is never read.
    for (; index < kConfigRecords; ++index)
        DeleteRecord(kFirstConfigRecord + index);
    return VEV_OK;
}

Status CZelDVDADoc::CommitDvdaConfig()
{
    if (m_configStatus != VEV_OK)
        return m_configStatus;
    if (UseConfigARs())
        return WriteConfigRecords(FormatConfiguration(m_config, Storage::Records));

    // The service may have turned to another index file since the text was read. After a write that could not be undone
    // there is no text to tell.
    std::string stored;
    if (const Status status = ReadConfigText(stored))
        return status;
    if (!stored.empty())
        m_config.indexFile = ParseConfiguration(stored).indexFile;
    return WriteAttribute(kConfigAttribute, VEV_ATTR_BINARY, FormatConfiguration(m_config, Storage::Attribute));
}

Status CZelDVDADoc::ReadServerLists(ServerLists& lists)
{
    std::string text;
    const Status status =
        ReadAttribute(UseConfigARs() ? kOldServerListAttribute : kServerListAttribute, VEV_ATTR_BINARY, text);
    lists = ParseServerLists(text);
    return status;
}

Status CZelDVDADoc::WriteServerLists(const ServerLists& lists)
{
    return WriteAttribute(UseConfigARs() ? kOldServerListAttribute : kServerListAttribute, VEV_ATTR_BINARY,
                          FormatServerLists(lists) + '\0');
}

Status CZelDVDADoc::ReadDisplayRecord(PatternLists& lists)
{
    std::string text;
    const Status status = ReadRecord(kDisplayRecord, text);
    lists = ParseDisplayRecord(text);
    return status;
}

Status CZelDVDADoc::CommitDisplayRecord(const PatternLists& lists)
{
    return WriteRecord(kDisplayRecord, FormatDisplayRecord(lists) + '\0');
}

Status CZelDVDADoc::ReadLocations(std::vector<std::string>& locations)
{
    // Given the null port, the call would ask whichever server answers first.
    VEV_PORT agent = GetSSPort();
    VEV_INTL_LOCS offered{};
    if (const Status status =
            agent == wire::kNullPort ? VEV_NO_DESTINATION : VevGetSvrIntlLocs(nullptr, &agent, &offered))
        return status;
    for (const auto& name : std::span(offered.names).first(std::min<size_t>(offered.count, std::size(offered.names))))
        locations.emplace_back(base::TextIn(name));
    return VEV_OK;
}

Status CZelDVDADoc::GetCurrentLocation(std::string& location)
{
    std::string value;
    const Status status = ReadRecord(kLocationRecord, value);
    location = base::TextIn(value);
    return status;
}

Status CZelDVDADoc::CommitLocation(const std::string& location)
{
    return WriteRecord(kLocationRecord, location + '\0');
}

Status CZelDVDADoc::ReadAttrEntries(AttributeCollection& collection)
{
    AttributeCollection stored;
    for (const auto& [type, use] : kCollectionRecords) {
        std::string text;
        if (const Status status = ReadRecord(type, text))
            return status;
        stored.MergeRecord(text, use);
    }
    collection = std::move(stored);
    return VEV_OK;
}

Status CZelDVDADoc::WriteAttrEntries(const AttributeCollection& collection)
{
    std::vector<Record> records;
    for (const auto& [type, use] : kCollectionRecords)
        records.push_back({type, collection.FormatRecord(use) + '\0'});
    return WriteRecords(records);
}

} // namespace dvda
