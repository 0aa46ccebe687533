/*
 * Binds a name to a group, an organization or a pattern over them, and then lists its members and
 * shadows. Bind resets the state, resolves the name and picks a member type, from which
 * SetMemberType derives the level and kind that SearchPattern and ReadNextMember use. Setters such
 * as SetServerName change only the bound values; CommitChanges sends them to the directory later.
 * The methods that return bool record their status themselves, while those that return Status are
 * wrapped in Reported in the member table.
 */
#include "automation/server/objects/container.h"

namespace ole {

using Self = CDirvaleContainer;

const DispatchTable& CDirvaleContainer::Members() const
{
    static const DispatchTable kTable{
        IDirvaleContainer,
        {
            Property("ContainerName", &Self::FullName, Reported(&Self::Bind)),
            Property(
                "ContainerType", [](Self& self) { return self.m_bound.classCode; }, Reported(&Self::SetContainerType)),
            Property(
                "ContainerDescription", [](Self& self) { return self.m_bound.description; },
                Reported(&Self::SetContainerDescription)),
            Property(
                "ServerName", [](Self& self) { return self.m_bound.server.name; }, Reported(&Self::SetServerName)),
            Property(
                "IsAnAdministrator", [](Self& self) { return self.m_bound.isAdministrator; },
                Reported(&Self::SetAdministrator)),
            Property(
                "ReadMemberType", [](Self& self) { return self.m_bound.memberType; }, Reported(&Self::SetMemberType)),
            Method("ReadNextMember", &Self::ReadNextMember),
            Method("Renew", Reported(&Self::Renew)),
            Method("New", Reported(&Self::New)),
            Method("CommitChanges", &Self::Commit),
            Method("Erase", Reported(&Self::Erase)),
            Method("ReadNextShadow", &Self::ReadNextShadow),
            Method("UpdateShadow", Reported(&Self::AdministerShadow<VEV_SHADOW_UPDATE>)),
            Method("PromoteShadow", Reported(&Self::AdministerShadow<VEV_SHADOW_PROMOTE>)),
            Method("AddShadow", [](Self& self, const std::string& server,
                                   int32_t position) { return self.m_state.shadows.Add(server, position); }),
            Method("DeleteShadow", [](Self& self, const std::string&,
                                      int32_t position) { return self.m_state.shadows.Delete(position); }),
        },
        {SecurityMembers(), ObjectMembers()}};
    return kTable;
}

Status CDirvaleContainer::Bind(const std::string& name)
{
    // BindName resets the bound object, which may own the string passed in, and the default case
    // below still needs the name.
    const std::string given = name;
    // This is cleared before the name is resolved, so a failed bind keeps no started creation or
    // shadows of the previous container.
    m_state = {};
    m_security = {};
    if (const Status status = BindName(given, Nicknames::Resolve))
        return status;

    switch (m_bound.classCode) {
    case kGroup:
        // Both calls run, in this order, before FirstFailure chooses a status. The member type is
        // therefore set even when BindGroup fails.
        return FirstFailure({BindGroup(), SetMemberType(kAnyObject)});
    case kOrganization:
    case kGroupPattern:
    case kOrganizationPattern:
        return SetMemberType(kNextLevelDown);
    default:
        // The name is kept, because the console reads a single object through it.
        m_bound.fullName = given;
        return VEV_DV_BAD_NAME;
    }
}

Status CDirvaleContainer::BindGroup()
{
    const Status status = SetObjectClass(kGroup);
    // Set before the status is looked at, so that no move seems pending after a failed read.
    m_state.storedServer = m_bound.server.name;
    if (status) {
        m_security.LeaveUnread(status);
        return status;
    }
    SelectFilter();
    if (!IsBoundTo(kGroup))
        return VEV_DV_NO_SUCH_GROUP;
    return FirstFailure({ReadDescription(), TestAdministrator(), ReadSecurity()});
}

Status CDirvaleContainer::ExistsStatus(Status forOtherClasses) const
{
    if (m_bound.classCode == kGroup)
        return VEV_DV_GROUP_EXISTS;
    return m_bound.classCode == kOrganization ? VEV_DV_ORG_EXISTS : forOtherClasses;
}

Status CDirvaleContainer::SetContainerType(int32_t classCode)
{
    if (classCode != kGroup && classCode != kOrganization)
        return VEV_DV_WRONG_CLASS;
    const NameParts& parts = m_bound.parts;
    // An organization has no group part and a group must have one. With group "sales" and
    // organization "acme", the last test is true for kGroup and false for kOrganization.
    const bool hasItsShape =
        parts.item.empty() && !parts.organization.empty() && parts.group.empty() != (classCode == kGroup);
    // The shape matters only for a name that does not exist yet. An existing container goes on and
    // gets its answer from ExistsStatus.
    if (!m_bound.exists && !hasItsShape)
        return classCode == kGroup ? VEV_DV_BAD_GROUP_NAME : VEV_DV_BAD_ORG_NAME;
    return SetContainerClass(classCode);
}

Status CDirvaleContainer::SetContainerClass(int32_t classCode)
{
    // ExistsStatus reads the class, so it is asked before the class is overwritten. An existing
    // group set to kOrganization gives VEV_DV_GROUP_EXISTS.
    const Status status = m_bound.exists ? ExistsStatus(VEV_DV_BAD_NAME) : VEV_OK;
    m_bound.classCode = classCode;
    m_state.memberKind = TypeOfClass(classCode);
    return status;
}

Status CDirvaleContainer::SetContainerDescription(const std::string& text)
{
    return m_bound.classCode == kOrganization ? VEV_DV_BAD_GROUP_NAME : SetDescription(text);
}

Status CDirvaleContainer::SetServerName(const std::string& server)
{
    if (m_bound.classCode == kOrganization)
        return VEV_DV_BAD_GROUP_NAME;
    m_bound.server.name = server;
    return VEV_OK;
}

Status CDirvaleContainer::SetMemberType(int32_t type)
{
    if (type == kNextLevelDown && m_bound.classCode == kOrganizationPattern)
        type = kOrganization;
    else if (type == kNextLevelDown && (m_bound.classCode == kOrganization || m_bound.classCode == kGroupPattern))
        type = kGroup;

    // The resolved type is what is stored: after kNextLevelDown on an organization, ReadMemberType
    // reads back as kGroup.
    m_bound.memberType = type;
    // A listing begun for the old type must not go on under the new one.
    m_bound.members.Restart();
    m_state.memberKind = TypeOfClass(type);
    // Still unresolved here means that the bound class has no next level, as with a group.
    if (type == kNextLevelDown) {
        m_state.level = 0;
        return VEV_DV_BAD_ARGUMENT;
    }
    // Types other than organizations and groups are all listed at item level, and memberKind tells
    // them apart.
    m_state.level = type == kOrganization ? VEV_LEVEL_ORG : type == kGroup ? VEV_LEVEL_GROUP : VEV_LEVEL_ITEM;
    return VEV_OK;
}

std::optional<std::string> CDirvaleContainer::SearchPattern() const
{
    const std::string& match = m_bound.matchString;
    // For the group "sales@acme", an empty match gives "*@sales@acme" and "a*" gives
    // "a*@sales@acme".
    const std::string within = (match.empty() ? "*" : match) + '@' + FullName();
    const bool matchHasGroup = match.find('@') != match.npos;
    const auto is = [this](uint16_t level, int32_t classes) {
        return m_state.level == level && (m_bound.classCode & classes);
    };

    if (is(VEV_LEVEL_ORG, kOrganizationPattern))
        return match.empty() ? FullName() : within;
    if (is(VEV_LEVEL_GROUP, kGroupPattern))
        return FullName();
    if (is(VEV_LEVEL_GROUP, kOrganization | kOrganizationPattern) || is(VEV_LEVEL_ITEM, kGroup | kGroupPattern))
        return within;
    // Items below an organization need a group part as well. In "acme", the match "a*@s*" gives
    // "a*@s*@acme", while "a*" alone is taken for the group and gives "*@a*@acme".
    if (is(VEV_LEVEL_ITEM, kOrganization | kOrganizationPattern))
        return matchHasGroup ? within : "*@" + within;
    // A bound object name has no members, so the match has to be a complete name without
    // wildcards.
    if (is(VEV_LEVEL_ITEM, kObjectName) && matchHasGroup && !IsPattern(match))
        return match;
    return std::nullopt;
}

bool CDirvaleContainer::ReadNextMember(TextBuffer name, int32_t& type, int32_t& subtype)
{
    const auto pattern = SearchPattern();
    if (!pattern)
        return FinishStatus(VEV_DV_NO_SESSION);

    const auto next = m_bound.members.Next(m_session, [&] {
        return orvex::DirectoryListing::Names(Session(), *pattern, m_state.level, m_state.memberKind);
    });
    if (!next && !m_session.IsOpen())
        return FinishStatus(VEV_DV_NO_SESSION);
    // An error that ended the listing takes precedence; VEV_DV_NO_MORE is reported only when there
    // was none.
    if (!next)
        return FinishStatus(FirstFailure({m_bound.members.Ending(), VEV_DV_NO_MORE}));
    // A name that does not fit ends the call before type and subtype are written.
    if (const Status status = DeliverName(name, *next))
        return FinishStatus(status);

    // A member that cannot be looked up is still a member, and the listing goes on after it.
    ResolvedObject member;
    FinishStatus(ResolveObjectName(Session(), *next, member, m_state.level));
    type = member.classCode;
    subtype = member.subtype;
    return true;
}

bool CDirvaleContainer::ReadNextShadow(TextBuffer server, int32_t& updatesPending, TextBuffer lastUpdate)
{
    Status status = VEV_OK;
    const auto shadow = m_state.shadows.ReadNext(Address(), status);
    // False either way: at the plain end of the shadows the stored status stays as it was, and a
    // failure is recorded first.
    if (!shadow)
        return status && FinishStatus(status);
    updatesPending = shadow->updatesPending;
    status = FirstFailure({DeliverName(server, shadow->server), DeliverName(lastUpdate, shadow->lastUpdate)});
    return !status || FinishStatus(status);
}

// The operation is a template argument so that update and promote can share this body and still be
// bound as separate members.
template <uint32_t kOperation>
Status CDirvaleContainer::AdministerShadow(const std::string& server, int32_t position)
{
    // An empty server name is accepted and sends nothing.
    return server.empty() ? VEV_OK
                          : VevAdminSDvGroup(Session(), FullName().c_str(), server.c_str(), kOperation, position);
}

} // namespace ole
