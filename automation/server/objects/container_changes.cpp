// The container's members that create, change and delete a group.
#include "automation/server/application.h"
#include "automation/server/objects/container.h"
#include "lib/wire/outcome.h"
#include "orvex/workstation.h"

namespace ole {

Status CDirvaleContainer::New(const std::string& administeringGroup)
{
    if (m_bound.exists)
        return ExistsStatus(VEV_DV_EXISTS);
    m_state.creation = std::max(m_state.creation, Creation::Requested);
    m_state.administeringGroup = administeringGroup;
    return VEV_OK;
}

Status CDirvaleContainer::Erase()
{
    if (!m_bound.exists)
        return m_bound.classCode == kOrganization ? VEV_DV_NO_SUCH_ORG : VEV_DV_NO_SUCH_GROUP;
    if (m_bound.classCode != kGroup)
        return VEV_DV_BAD_GROUP_NAME;
    if (const Status status = EnsureSession())
        return status;
    if (const Status status = VevDeleteSDvGroup(Session(), FullName().c_str()))
        return status;
    m_bound.exists = false;
    m_state.creation = Creation::None;
    return VEV_OK;
}

bool CDirvaleContainer::Commit()
{
    const Status status = CommitChanges();
    FinishStatus(status);
    // A group that exists against expectation is somebody else's.
    if (status && status != VEV_DV_GROUP_EXISTS && IsLeftToEverybody())
        AddToErrorText(App().Text(IDS_LEFT_TO_EVERYBODY));
    return status == VEV_OK;
}

Status CDirvaleContainer::CommitChanges()
{
    if (m_bound.classCode != kGroup || (!m_bound.exists && m_state.creation == Creation::None))
        return VEV_DV_BAD_GROUP_NAME;
    const Status ownStatus = m_bound.exists ? UpdateGroup() : CreateGroup();
    if (!m_bound.exists && m_state.creation != Creation::Done)
        return ownStatus;

    const Status status = FirstFailure({ownStatus, WriteSecurity(), m_state.shadows.Write(Address())});
    m_bound.exists |= !status;
    return status;
}

Status CDirvaleContainer::MoveGroup()
{
    if (m_bound.server.name == m_state.storedServer)
        return VEV_OK;
    const Status status = VevMoveSDvGroup(Session(), FullName().c_str(), m_bound.server.name.c_str(), 0);
    // When it may have been moved all the same, it can be on either server.
    if (!status || wire::MayBeDone(status))
        m_state.storedServer = status ? "" : m_bound.server.name;
    return status;
}

Status CDirvaleContainer::UpdateGroup()
{
    if (const Status status = MoveGroup())
        return status;
    if (const Status status = WriteDescription())
        return status;
    return m_bound.resignationPending ? Resign() : VEV_OK;
}

Status CDirvaleContainer::Resign()
{
    NameBuffer caller;
    if (const Status status = VevGetUserName(caller.data()))
        return status;
    const Status status = VevDeleteSDvMember(Session(), caller.c_str(), AdminListOf(FullName()).c_str());
    // When the answer is lost the request is repeated, and refused to somebody who is no administrator any more.
    const bool hasResigned = !status || (!TestAdministrator() && !m_bound.isAdministrator);
    m_bound.resignationPending = !hasResigned;
    return hasResigned ? VEV_OK : status;
}

Status CDirvaleContainer::CreateGroup()
{
    if (IsLeftToEverybody()) {
        // It may never have been made, or deleted again, though nobody answered.
        ServerInfo holder;
        if (const Status status = ReadServerInfo(Session(), m_bound.parts, holder))
            return status;
        if (holder.name.empty())
            StartCreationAgain();
    }
    if (const Status status = m_state.creation == Creation::Requested ? AddGroup() : VEV_OK)
        return status;
    if (std::exchange(m_bound.resignationPending, false)) {
        m_state.creation = Creation::Done;
        return MoveGroup();
    }
    if (const Status status = m_state.creation == Creation::Done ? VEV_OK : AddAdministrators())
        return status;
    // Another server may have been chosen since an earlier try.
    return UpdateGroup();
}

void CDirvaleContainer::StartCreationAgain()
{
    m_state.creation = Creation::Requested;
    m_bound.mayBeCreated = false;
}

Status CDirvaleContainer::AddGroup()
{
    if (m_bound.server.name.empty())
        return VEV_DV_NO_SUCH_SERVER;
    if (const Status status = EnsureSession())
        return status;
    if (m_state.administeringGroup.empty())
        m_state.administeringGroup = FirstPart(FindAdministeringGroup());
    // An earlier try may have made it where it was wanted then. It is completed there, and moved afterwards.
    if (!m_bound.mayBeCreated)
        m_state.storedServer = m_bound.server.name;
    const auto add = [this] {
        return VevAddSDvGroup(Session(), FullName().c_str(), m_state.storedServer.c_str(),
                              m_state.administeringGroup.c_str());
    };
    if (const Status status = CreateObject(add, [this] { return IsUntouched(); }))
        return status;
    m_state.creation = Creation::GroupAdded;
    m_bound.isAdministrator = true;
    return VEV_OK;
}

/// Whether it is where it was wanted, and nobody has gone on to give it administrators or anything else.
bool CDirvaleContainer::IsUntouched()
{
    ServerInfo holder;
    auto objects = orvex::DirectoryListing::Names(Session(), "*@" + FullName());
    return !ReadServerInfo(Session(), m_bound.parts, holder) && SameName(holder.name, m_state.storedServer) &&
           !objects.Next() && !objects.Status();
}

Status CDirvaleContainer::AddAdministrators()
{
    NameBuffer caller;
    if (const Status status = VevGetUserName(caller.data()))
        return status;

    const std::string list = AdminListOf(FullName());
    Status status = VEV_OK;
    if (m_state.creation == Creation::GroupAdded)
        status = VevAddSDvList(Session(), list.c_str(), App().Text(IDS_ADMIN_LIST_DESCRIPTION).c_str());
    if (status == VEV_DV_EXISTS || status == VEV_DV_ACCESS_DENIED) {
        // An earlier try has made it unanswered; or somebody has taken the group over while it was everybody's.
        auto members = orvex::DirectoryListing::Members(Session(), list);
        if (members.Next()) {
            StartCreationAgain();
            return VEV_DV_GROUP_EXISTS;
        }
        if (!members.Status())
            status = VEV_OK;
    }
    if (!status) {
        m_state.creation = Creation::ListAdded;
        status = VevAddSDvMember(Session(), caller.c_str(), list.c_str());
        if (status == VEV_DV_ALREADY_MEMBER)
            status = VEV_OK;
        m_bound.isAdministrator = !status;
    }

    // A group without administrators would be anybody's, so it is not left behind.
    if (!status)
        m_state.creation = Creation::Done;
    else if (VevDeleteSDvGroup(Session(), FullName().c_str()) == VEV_OK)
        StartCreationAgain();
    return status;
}

/// The first group of the organization that the caller administers.
std::string CDirvaleContainer::FindAdministeringGroup()
{
    NameBuffer caller;
    VevGetUserName(caller.data());
    const std::string pattern = "*@" + m_bound.parts.organization;
    for (const char* group : orvex::DirectoryListing::Names(Session(), pattern, VEV_LEVEL_GROUP, VEV_CLASS_GROUP)) {
        uint16_t isMember = 0;
        const Status status =
            VevTestSDvMembership(Session(), caller.c_str(), AdminListOf(group).c_str(), VEV_MEMBER_INDIRECT, &isMember);
        if (status == VEV_DV_NOT_FOUND || (!status && isMember))
            return group;
    }
    return {};
}

} // namespace ole
