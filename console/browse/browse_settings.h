// What a browse dialog is created with.
#pragma once

#include "console/browse/dv_browse.h"
#include "console/browse/resource.h"

namespace browse {

struct CBrowseSettings {
    std::string title = appfw::LoadText(IDS_DEFAULT_TITLE);
    std::string avdPath = appfw::LoadText(IDS_DEFAULT_AVD_PATH);
    uint32_t categories = kAllCategories;
    uint32_t flags = 0;
    /// Only a modeless dialog has a callback.
    uint32_t userData = 0;
    Callback* callback = nullptr;

    uint16_t StartCategory() const { return categories >> kStartCategoryShift; }
    bool Offers(uint16_t category) const
    {
        const uint32_t offered = categories & ((1u << kStartCategoryShift) - 1);
        return offered == kAllCategories || (offered & 1u << category);
    }
};

struct Category {
    uint16_t code;
    UINT text;
    /// What the directory calls its objects.
    uint16_t objectClass;
};

/// In the order of "Look in", and of their codes.
inline constexpr Category kCategories[] = {
    {VEV_DVDA_USERS, IDS_USERS, VEV_CLASS_USER},
    {VEV_DVDA_LISTS, IDS_LISTS, VEV_CLASS_LIST},
    {VEV_DVDA_PRINT_SERVICES, IDS_PRINT_SERVICES, VEV_CLASS_SERVICE},
    {VEV_DVDA_FILE_SERVICES, IDS_FILE_SERVICES, VEV_CLASS_SERVICE},
    {VEV_DVDA_ALL_SERVICES, IDS_ALL_SERVICES, VEV_CLASS_SERVICE},
    {VEV_DVDA_NICKNAMES, IDS_NICKNAMES, VEV_CLASS_NICKNAME},
};

} // namespace browse
