#include "modules/dvda/document/view_file.h"

#include "console/plugin/settings.h"
#include "modules/framework/service/categories.h"
#include "platform/base/strings.h"

namespace dvda {
namespace {

constexpr uint16_t kRecordsPerPage = 5;
/// The subtype of the filters that are made for directory assistance.
constexpr uint32_t kAssisted = 5;

/// The types and subtypes of the filters, in the order of NameClass. That of all classes has none.
constexpr std::pair<uint32_t, uint32_t> kFilters[] = {
    {VEV_CLASS_USER, kAssisted},
    {VEV_CLASS_LIST, kAssisted},
    {VEV_CLASS_SERVICE, modules::category::kPrint},
    {VEV_CLASS_SERVICE, modules::category::kFile},
    {VEV_CLASS_SERVICE, kAssisted},
    {VEV_CLASS_NICKNAME, kAssisted},
};

template <typename Record>
std::vector<Record> AllPages(VEV_STATUS(WINAPI* getPage)(VEV_AVD_LIST*, uint32_t, Record*), uint32_t key)
{
    std::vector<Record> records;
    Record page[kRecordsPerPage];
    VEV_AVD_LIST list{.mode = VEV_AVD_FIRST_PAGE, .count = kRecordsPerPage};
    while (getPage(&list, key, page) == VEV_OK && list.count != 0) {
        records.insert(records.end(), page, page + list.count);
        list.mode = VEV_AVD_FORWARD;
        list.startPosition = VEV_AVD_CONTINUE;
        list.count = kRecordsPerPage;
    }
    return records;
}

} // namespace

ViewFile::ViewFile(const VEV_DV_SESS& session)
{
    const std::string path = console::InstalledText(console::kAttributesKey, console::kViewFileValue);
    m_open = VevOpenAvdFile(&session, path.c_str(), m_work, sizeof m_work) == VEV_OK;
}

ViewFile::~ViewFile()
{
    if (m_open)
        VevCloseAvdFile();
}

std::optional<uint32_t> ViewFile::FilterOf(NameClass nameClass) const
{
    if (!m_open)
        return std::nullopt;
    if (nameClass == NameClass::All)
        return VEV_AVD_ALL_FILTERS;
    const auto [type, subtype] = kFilters[static_cast<size_t>(nameClass)];
    VEV_AVD_FILTER filter{.type = type, .subtype = subtype};
    const VEV_STATUS status = VevMapAvdFilter(VEV_AVD_BY_TYPE, &filter);
    return status == VEV_OK || status == VEV_AVD_GENERAL_MATCH ? std::optional(+filter.index) : std::nullopt;
}

std::vector<VEV_AVD_COLLECTION> ViewFile::CollectionsOf(NameClass nameClass) const
{
    const auto filter = FilterOf(nameClass);
    return filter ? AllPages(VevGetAvdCollections, *filter) : std::vector<VEV_AVD_COLLECTION>();
}

std::vector<VEV_AVD_ATTR> ViewFile::AttributesOf(uint32_t collectionKey) const
{
    return m_open ? AllPages(VevGetAvdAttributes, collectionKey) : std::vector<VEV_AVD_ATTR>();
}

std::string ViewFile::NameOf(const CollectedAttribute& key) const
{
    const auto filter = FilterOf(key.nameClass);
    VEV_AVD_ATTR attribute{.vendor = key.vendor, .attribute = key.attribute};
    if (!filter || VevMapAvdAttribute(VEV_AVD_BY_NUMBERS, *filter, &attribute) != VEV_OK)
        return {};
    return std::string(base::TextIn(attribute.name));
}

} // namespace dvda
