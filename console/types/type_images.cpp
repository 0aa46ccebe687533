#include "console/types/type_images.h"

#include "console/resources/resource.h"
#include "platform/appfw/texts.h"

#include <algorithm>

namespace console {
namespace {

constexpr SIZE kSmallSize{16, 15};
constexpr SIZE kLargeSize{32, 32};

/// What IDB_TYPES_SMALL and IDB_TYPES_LARGE show, from left to right.
constexpr int32_t kDrawnTypes[] = {kUserType,  kListType,         kNicknameType, kServiceType,
                                   kGroupType, kOrganizationType, kServerType};

} // namespace

TypeImages::TypeImages(CTypeList& types) : m_small(kSmallSize.cx, kSmallSize.cy), m_large(kLargeSize.cx, kLargeSize.cy)
{
    for (CTypeItem& type : types)
        type.image = Add(type.smallImage, type.largeImage, 1);
    m_firstDrawnType =
        Add(appfw::CBitmap::Load(IDB_TYPES_SMALL), appfw::CBitmap::Load(IDB_TYPES_LARGE), std::size(kDrawnTypes));
}

int TypeImages::Add(const appfw::CBitmap& smallImage, const appfw::CBitmap& largeImage, int count)
{
    const int first = m_small.Count();
    m_small.Add(smallImage.Get());
    m_large.Add(largeImage.Get());
    // A module's bitmap of the wrong width adds no image, or several, and would put the lists out of step.
    ImageList_SetImageCount(Small(), first + count);
    ImageList_SetImageCount(Large(), first + count);
    return first;
}

int TypeImages::WithoutModule(int32_t type) const
{
    const auto found = std::ranges::find(kDrawnTypes, type);
    return found == std::end(kDrawnTypes) ? 0 : m_firstDrawnType + (found - kDrawnTypes);
}

std::string TypeNameWithoutModule(int32_t type)
{
    const auto found = std::ranges::find(kDrawnTypes, type);
    return found == std::end(kDrawnTypes) ? "" : appfw::LoadText(IDS_FIRST_TYPE_NAME + (found - kDrawnTypes));
}

} // namespace console
