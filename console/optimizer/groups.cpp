#include "console/optimizer/groups.h"

#include "console/optimizer/resource.h"
#include "console/optimizer/settings.h"
#include "orvex/directory_listing.h"
#include "orvex/workstation.h"
#include "platform/appfw/texts.h"

namespace optimizer {
namespace {

using Names = std::vector<std::string>;

VEV_STATUS ListMatching(Session& session, const std::string& pattern, Names& groups)
{
    auto listing = orvex::DirectoryListing::Names(session, pattern, VEV_LEVEL_GROUP, VEV_CLASS_GROUP);
    for (const char* group : listing)
        groups.emplace_back(group);
    return listing.Status();
}

/// `next(start, name)` is one of the toolkit's two walks over a server's groups.
VEV_STATUS Walk(Names& groups, const auto& next)
{
    uint16_t start = 1;
    Name group;
    VEV_STATUS status = VEV_OK;
    while ((status = next(&start, group.data())) == VEV_OK)
        groups.emplace_back(group);
    return status == VEV_DV_NO_MORE ? VEV_OK : status;
}

VEV_STATUS ListOnServer(Session& session, const std::string& server, Names& groups)
{
    VEV_SVR_GROUPS firstPage{};
    VEV_STATUS status = Walk(groups, [&](uint16_t* start, char* name) {
        return VevListSDvSvrGroups(session, server.c_str(), start, &firstPage, name, Name::kSize);
    });
    if (status || groups.size() < VEV_GROUPS_PER_PAGE)
        return status;

    // A full page may not be all, but only newer servers can tell the rest.
    Names all;
    VEV_SVR_ALL_GROUPS pages{};
    status = Walk(all, [&](uint16_t* start, char* name) {
        return VevListSDvSvrAllGroups(session, server.c_str(), start, &pages, name, Name::kSize, 0);
    });
    if (all.size() > groups.size())
        groups = std::move(all);
    return status;
}

/// Notes whether the user administers the group, or that nobody could tell.
void Sort(Session& session, const std::string& group, Groups& groups)
{
    const std::string administrators = VEV_ADMIN_LIST_NAME "@" + group;
    uint16_t isMember = 0;
    const VEV_STATUS status =
        VevTestSDvMembership(session, groups.user.c_str(), administrators.c_str(), VEV_MEMBER_INDIRECT, &isMember);
    if (wire::IsOutage(status))
        groups.failure += (groups.failure.empty() ? "" : "; ") + appfw::FormatText(IDS_NOT_CHECKED, group, status);
    else
        (isMember ? groups.toProcess : groups.notProcessed).push_back(group);
}

} // namespace

Groups FindGroups(const GENCFGSTRUCT& target)
{
    Groups groups;
    Session session;
    VEV_STATUS status = VevGetUserName(groups.user.data());
    if (status || (status = session.Start(VEV_CHARSET_LATIN1)))
        return {.failure = appfw::FormatText(IDS_START_SESSION_FAILED, status)};

    Names found;
    if (target.Mode == kServerMode) {
        groups.itemPattern = "*";
        status = ListOnServer(session, target.Target, found);
    } else {
        const size_t separator = target.Target.find('@');
        groups.itemPattern = target.Target.substr(0, separator);
        status = ListMatching(session, target.Target.substr(separator + 1), found);
    }
    if (status)
        groups.failure = base::Trim(appfw::FormatText(IDS_LISTING_FAILED, status));
    for (const std::string& group : found)
        Sort(session, group, groups);
    return groups;
}

} // namespace optimizer
