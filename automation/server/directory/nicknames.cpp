#include "automation/server/directory/nicknames.h"

#include <algorithm>
#include <set>

namespace ole {
namespace {

using NameSet = std::set<std::string, base::LessNoCase>;

/// `visited` keeps nicknames that point to each other in a ring from being followed for ever.
Status EraseLeadingTo(VEV_DV_SESS* session, const std::string& target, const std::string& pattern, NameSet& visited)
{
    // Deleting while the listing runs would move names past its cursor.
    std::vector<std::string> candidates;
    auto listing = ListNicknames(session, target, pattern);
    for (const char* name : listing)
        candidates.push_back(name);
    if (listing.Status())
        return listing.Status();

    for (const std::string& nickname : candidates) {
        VEV_ASSOC_RECORD record{};
        std::string fullName;
        Status status = ReadMainRecord({session, nickname.c_str(), VEV_CLASS_NICKNAME}, record, fullName);
        if (!status && SameName(base::TextIn(record.nickname.target), target) && visited.insert(nickname).second) {
            status = EraseLeadingTo(session, nickname, pattern, visited);
            if (!status)
                status = VevDeleteSDvNickname(session, nickname.c_str());
        }
        // One that is gone was erased a moment ago, by way of another.
        if (status && status != VEV_DV_NOT_FOUND)
            return status;
    }
    return VEV_OK;
}

} // namespace

std::string PatternOfScope(const std::string& scope)
{
    switch (std::ranges::count(scope, '@')) {
    case 0:
        return "*@*@" + scope;
    case 1:
        return "*@" + scope;
    default:
        return scope;
    }
}

orvex::DirectoryListing ListNicknames(VEV_DV_SESS* session, const std::string& target, const std::string& pattern)
{
    const std::string ownGroup = '*' + target.substr(FirstPart(target).size());
    return orvex::DirectoryListing::Names(session, pattern.empty() ? ownGroup : pattern, VEV_LEVEL_ITEM,
                                          VEV_CLASS_NICKNAME, {0, 1, {VevHashDvName(target.c_str())}});
}

Status EraseNicknames(VEV_DV_SESS* session, const std::string& target, const std::string& pattern)
{
    NameSet visited{target};
    return EraseLeadingTo(session, target, pattern, visited);
}

} // namespace ole
