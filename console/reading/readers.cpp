#include "console/reading/readers.h"

#include "automation/client/container_driver.h"
#include "console/reading/name_parts.h"
#include "orvex/orvex.h"
#include "platform/base/scope_exit.h"

#include <set>

namespace console {
namespace {

using dirvale::CDirvaleContainerDriver;

constexpr VEV_ATTR_ID kCategoryAttribute{0, 7};

void Check(const std::optional<std::string>& failure)
{
    if (failure)
        throw ReadFailure(*failure);
}

/// The worker must have entered an apartment.
NameParts PartsOfPattern(const appfw::OleApartment& apartment, const std::string& pattern)
{
    if (!apartment)
        throw ReadFailure(IDS_WORKER_OLE_FAILED);
    return SplitName(pattern);
}

void Check(const NameParts& parts)
{
    Check(parts.lookUpError);
    Check(parts.splitError);
}

/// The only child that a container can have, when its pattern spells that out.
std::optional<std::string> NamedChild(const ContainerQuery& query, const NameParts& pattern)
{
    if (query.type == kDirectoryPatternType && NamesOne(pattern.organization))
        return pattern.organization;
    if (query.type == kOrganizationType && NamesOne(pattern.group))
        return FormatName(pattern.group + '@' + query.name);
    return std::nullopt;
}

/// The directory gives a category that means something only for lists and services.
int32_t CategoryOf(int32_t type, int32_t reported)
{
    if (type == kListType || type == kServiceType)
        return reported;
    return type == kUserType ? kPlainCategory : kAnyCategory;
}

std::string DirectoryNameOf(const ContainerQuery& query, const NameParts& pattern)
{
    switch (query.type) {
    case kDirectoryPatternType:
        return OrAny(pattern.organization);
    case kServerPatternType:
        return OrAny(pattern.group) + '@' + kServersOrganization;
    case kOrganizationType:
        return OrAny(pattern.group) + '@' + query.name;
    default:
        return query.name;
    }
}

/// A member is also delivered when it could not be looked up. That is no failure only if it has just been deleted.
bool IsStillThere(const CDirvaleContainerDriver& container, const dirvale::ContainerMember& member)
{
    if (member.type > kNoType)
        return true;
    if (container.ObjectErrorCode() == VEV_DV_NOT_FOUND)
        return false;
    Check(FailureOf(container));
    return true;
}

/// Directory assistance answers for one class of object at a time.
std::vector<int32_t> QueriesFor(int32_t childTypes)
{
    if (childTypes == kAllMemberTypes || childTypes == kNoType)
        return {kUserType, kListType, kNicknameType, kFileServiceType, kPrintServiceType, kServiceType};
    if (childTypes == kServiceType)
        return {kServiceType, kFileServiceType, kPrintServiceType};
    return {childTypes};
}

int32_t ReadServiceCategory(VEV_DV_SESS& session, const char* service)
{
    uint32_t type = VEV_ATTR_INTEGER;
    uint32_t offset = 0;
    uint32_t count = 1;
    uint32_t flags = 0;
    int32_t category = kAnyCategory;
    const VEV_STATUS status = VevGetSDvAttr(&session, service, VEV_CLASS_SERVICE, &kCategoryAttribute, &type, &offset,
                                            &count, &category, &flags);
    return status ? kAnyCategory : category;
}

bool EnumerateThroughDvda(CDvdaClient& client, const std::string& pattern, int32_t childTypes, Reading& reading)
{
    reading.members.clear();
    // File and print services are also among all services.
    std::set<std::string> services;
    const auto keep = [&](Member member) {
        member.category = CategoryOf(member.type, member.category);
        if (member.type != kServiceType || services.insert(member.name).second)
            reading.members.push_back(std::move(member));
        return !reading.stopped;
    };
    for (const int32_t type : QueriesFor(childTypes)) {
        if (!reading.stopped && !client.Search(pattern, type, keep))
            return reading.stopped;
    }
    return true;
}

} // namespace

UINT ContainerEnumThread(const ContainerQuery& query, Reading& reading)
{
    const appfw::OleApartment apartment;
    const NameParts pattern = PartsOfPattern(apartment, query.pattern);
    if (auto child = NamedChild(query, pattern)) {
        reading.members.push_back({std::move(*child)});
        return WM_ENUM_DONE;
    }
    Check(pattern);

    CDirvaleContainerDriver container;
    container.SetContainerName(DirectoryNameOf(query, pattern));
    Check(FailureOf(container));
    if (query.type == kGroupType)
        container.SetMatchString(OrAny(pattern.item));
    container.SetReadMemberType(query.childTypes);
    Check(FailureOf(container));

    while (!reading.stopped) {
        auto member = container.ReadNextMember();
        if (!member)
            break;
        if (IsStillThere(container, *member)) {
            reading.members.push_back({.name = std::move(member->name),
                                       .type = static_cast<TypeId>(member->type),
                                       .category = CategoryOf(member->type, member->subtype)});
        }
    }
    if (const int32_t ending = container.ObjectErrorCode(); ending != VEV_DV_NO_MORE && ending != VEV_DV_NO_MATCH)
        Check(FailureOf(container));
    return WM_ENUM_DONE;
}

UINT PatternEnumThread(const ContainerQuery& query, CDvdaClient& client, Reading& reading)
{
    const NameParts parts = PartsOfPattern(appfw::OleApartment(), query.pattern);
    Check(parts);
    const std::string pattern = OrAny(parts.item) + '@' + query.name;
    const auto enumerate = [&] { return EnumerateThroughDvda(client, pattern, query.childTypes, reading); };
    if (!enumerate() && (client.Reconnect() != VEV_OK || !enumerate())) {
        client.Disconnect();
        throw ReadFailure(IDS_DVDA_FAILED);
    }
    return query.childTypes == kAllMemberTypes || query.childTypes == kNoType ? WM_PATTERN_DONE : WM_ENUM_DONE;
}

UINT ServiceEnumThread(const std::string& server, Reading& reading)
{
    VEV_PORT port;
    VevSetPortNull(&port);
    VEV_DV_SESS session{};
    if (const VEV_STATUS status = VevStartDvSession(&port, VEV_CHARSET_LATIN1, nullptr, &session))
        throw ReadFailure(appfw::FormatText(IDS_SESSION_FAILED, status));
    const base::ScopeExit endSession([&] { VevEndDvSession(&session); });

    VEV_SVC_ENUM position{};
    for (uint16_t first = TRUE; !reading.stopped;) {
        VEV_SVC_ENTRY service{};
        const VEV_STATUS status = VevGetSvrSvcs(&session, server.c_str(), &first, &position, &service);
        if (status)
            throw ReadFailure(
                appfw::FormatText(status == VEV_UNREACHABLE ? IDS_SERVER_UNREACHABLE : IDS_SERVICES_FAILED, status));
        if (service.name[0] == '\0')
            break;
        reading.members.push_back(
            {.name = service.name, .type = kServiceType, .category = ReadServiceCategory(session, service.name)});
    }
    return WM_ENUM_DONE;
}

} // namespace console
