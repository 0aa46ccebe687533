#include "console/types/type_list.h"

#include <algorithm>

namespace console {

CTypeItem* CTypeList::FindType(int32_t type, int32_t category)
{
    const auto firstWith = [&](int32_t wanted) {
        const auto found = std::ranges::find_if(
            m_types, [&](const CTypeItem& item) { return item.typeId == type && item.HasCategory(wanted); });
        return found == m_types.end() ? nullptr : &*found;
    };
    if (CTypeItem* exact = firstWith(category))
        return exact;
    if (type == kServiceType)
        return firstWith(kAnyCategory);
    return type == kListType && category == kAnyCategory ? firstWith(kPlainCategory) : nullptr;
}

const CTypeItem* CTypeList::WithCommand(UINT command) const
{
    const auto found = std::ranges::find_if(m_types, [command](const CTypeItem& item) {
        return command && (item.newCommand == command || item.browseCommand == command);
    });
    return found == m_types.end() ? nullptr : &*found;
}

} // namespace console
