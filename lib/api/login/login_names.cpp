#include "lib/api/login/login_names.h"

#include "orvex/convert.h"
#include "orvex/setup.h"
#include "orvex/sockets.h"
#include "platform/base/late_call.h"

#include <algorithm>

namespace api {
namespace {

constexpr size_t kSearchListSize = VEV_LOGIN_NAMES::kMost * VEV_NAME_SIZE + 1;

std::string InAscii(std::string_view latin1)
{
    std::string text(latin1);
    VevConvLatin1ToAscii(text.data());
    return text;
}

std::vector<std::string> ReadSearchList()
{
    char list[kSearchListSize] = {};
    char separator = '\0';
    if (VevGetProtocolPref() == VEV_PROTOCOL_IP) {
        GetPrivateProfileStringA("LoginInfo", "DefaultDvGroups", "", list, sizeof list, kIpSettingsFile);
        separator = ',';
    } else {
        // The client for Windows 95 has neither this library nor a list.
        const base::LateCall<decltype(VevGetLoginSearchList)> read(VEV_SETUP_LIBRARY, "VevGetLoginSearchList");
        if (!read || !read(list, sizeof list))
            return {};
    }
    std::vector<std::string> groups;
    for (const std::string_view piece : base::Split({list, sizeof list}, separator)) {
        const std::string_view group = base::Trim(base::TextIn(piece));
        if (std::ranges::count(group, '@') == 1 && groups.size() < VEV_LOGIN_NAMES::kMost)
            groups.push_back(InAscii(group));
    }
    return groups;
}

/// A name that does not fit is left out: cut short, it might be somebody else's.
void AddCandidate(VEV_LOGIN_NAMES& candidates, std::string_view name)
{
    if (name.size() >= VEV_NAME_SIZE)
        return;
    candidates.names[candidates.count++] = name;
}

} // namespace

Status BuildLoginNames(const char* typed, VEV_LOGIN_NAMES& candidates)
{
    constexpr size_t kFullNameParts = 3;
    candidates = {};
    const std::string name = InAscii(base::OrEmpty(typed));
    const auto parts = base::Split(name, '@');
    if (name.empty() || name.size() >= VEV_NAME_SIZE || parts.size() > kFullNameParts)
        return VEV_LOGIN_BAD_NAME;
    if (parts.size() == kFullNameParts) {
        AddCandidate(candidates, name);
        return VEV_OK;
    }

    for (const std::string& group : ReadSearchList()) {
        if (parts.size() == 1 || base::EqualsNoCase(parts[1], group.substr(0, group.find('@'))))
            AddCandidate(candidates, std::string(parts[0]) + '@' + group);
    }
    return VEV_OK;
}

} // namespace api
