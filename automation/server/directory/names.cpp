#include "automation/server/directory/names.h"

#include "orvex/convert.h"

#include <algorithm>

namespace ole {
namespace {

struct Kind {
    uint16_t type;
    int32_t classCode;
    int32_t viewClass;
};

constexpr Kind kKinds[] = {
    {VEV_CLASS_USER, kUser, 0},         {VEV_CLASS_SERVICE, kService, 4}, {VEV_CLASS_LIST, kList, 1},
    {VEV_CLASS_NICKNAME, kNickname, 5}, {VEV_CLASS_GROUP, kGroup, 7},
};
constexpr Kind kOtherKind{VEV_CLASS_ANY, kAnyObject, kNoViewClass};

template <typename Field, typename Value>
const Kind& KindWith(Field Kind::*field, Value value)
{
    const auto found = std::ranges::find(kKinds, value, field);
    return found == std::end(kKinds) ? kOtherKind : *found;
}

std::string OrAny(const std::string& part)
{
    return part.empty() ? "*" : part;
}

} // namespace

Status SplitName(const std::string& name, NameParts& parts)
{
    parts = {};
    if (name.empty())
        return VEV_DV_BAD_NAME;

    // Room for a name of any length, so that the part which is too long gets the blame.
    uint16_t size = std::min<size_t>(name.size() + 1, UINT16_MAX);
    std::string buffer(size, '\0');
    char* found[3] = {};
    uint16_t count = std::size(found);
    if (const Status status = VevBreakDvName(name.c_str(), buffer.data(), &size, found, &count))
        return status;

    const NameParts split{count > 2 ? found[0] : "", count > 1 ? found[count - 2] : "", found[count - 1]};
    if (split.item.size() >= VEV_ITEM_NAME_SIZE)
        return VEV_DV_ITEM_TOO_LONG;
    if (split.group.size() >= VEV_NAME_PART_SIZE)
        return VEV_DV_GROUP_TOO_LONG;
    if (split.organization.size() >= VEV_NAME_PART_SIZE)
        return VEV_DV_ORG_TOO_LONG;
    parts = split;
    return VEV_OK;
}

std::string BuildName(const NameParts& parts)
{
    if (!parts.item.empty())
        return parts.item + '@' + OrAny(parts.group) + '@' + OrAny(parts.organization);
    return parts.group.empty() ? parts.organization : parts.group + '@' + OrAny(parts.organization);
}

std::string FirstPart(std::string_view name)
{
    return std::string(name.substr(0, name.find('@')));
}

bool IsPattern(std::string_view name)
{
    return name.find('*') != name.npos;
}

bool IsDefinite(std::string_view part)
{
    return !part.empty() && !IsPattern(part);
}

bool SameName(std::string_view left, std::string_view right)
{
    return Converted(left, VevConvLatin1ToUpAscii) == Converted(right, VevConvLatin1ToUpAscii);
}

std::string AdminListOf(std::string_view group)
{
    return VEV_ADMIN_LIST_NAME "@" + std::string(group);
}

std::string Converted(std::string_view text, void(WINAPI* convert)(char*))
{
    std::string copy(text);
    convert(copy.data());
    return copy;
}

int32_t ClassOfType(uint32_t type)
{
    return KindWith(&Kind::type, type).classCode;
}

uint16_t TypeOfClass(int32_t classCode)
{
    const bool isService = classCode == kFileService || classCode == kPrintService;
    return KindWith(&Kind::classCode, isService ? kService : classCode).type;
}

int32_t ViewClassOfType(uint32_t type)
{
    return KindWith(&Kind::type, type).viewClass;
}

} // namespace ole
