// For C++ callers: the paged lists of attributes, read whole. After a failure a list holds what was read until then.
#pragma once

#include "orvex/attribute_views.h"
#include "orvex/attributes.h"

#include <vector>

namespace orvex {

/// One of the lists of the open view file. `readPage(list, page)` is the toolkit's call for it.
template <typename Record>
VEV_STATUS ReadViewList(const auto& readPage, std::vector<Record>& records)
{
    constexpr uint16_t kRecordsPerPage = 10;
    records.clear();
    VEV_AVD_LIST list{};
    list.mode = VEV_AVD_FIRST_PAGE;
    list.count = kRecordsPerPage;
    do {
        Record page[kRecordsPerPage];
        if (const VEV_STATUS status = readPage(&list, page))
            return status;
        records.insert(records.end(), page, page + list.count);
        list.mode = VEV_AVD_FORWARD;
        list.startPosition = VEV_AVD_CONTINUE;
    } while (list.count == kRecordsPerPage && records.size() < list.total);
    return VEV_OK;
}

inline VEV_STATUS ReadViewCollections(uint32_t filterIndex, std::vector<VEV_AVD_COLLECTION>& collections)
{
    return ReadViewList([=](auto* list, auto* page) { return VevGetAvdCollections(list, filterIndex, page); },
                        collections);
}

inline VEV_STATUS ReadViewAttributes(uint32_t collectionKey, std::vector<VEV_AVD_ATTR>& attributes)
{
    return ReadViewList([=](auto* list, auto* page) { return VevGetAvdAttributes(list, collectionKey, page); },
                        attributes);
}

/// The attributes of an object that hold data.
inline VEV_STATUS ScanAttributes(VEV_DV_SESS* session, const char* name, uint16_t objectClass,
                                 std::vector<VEV_ATTR_ID>& ids)
{
    constexpr uint16_t kIdsPerPage = 25;
    constexpr VEV_ATTR_ID kLowest{0, 0};
    constexpr VEV_ATTR_ID kHighest{UINT32_MAX, UINT32_MAX};
    ids.clear();
    VEV_ATTR_ID cursor{};
    do {
        VEV_ATTR_ID page[kIdsPerPage];
        uint16_t count = kIdsPerPage;
        if (const VEV_STATUS status =
                VevScanSDvAttr(session, name, objectClass, &kLowest, &kHighest, &cursor, &count, page))
            return status;
        ids.insert(ids.end(), page, page + count);
    } while (cursor.vendor || cursor.attribute);
    return VEV_OK;
}

} // namespace orvex
