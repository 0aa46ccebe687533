/*
 * Binds a directory list, collects changes to its flags and contact in m_state, and writes them on
 * commit. Bind comes first, since it fills m_bound and m_state, which the later steps test. For a
 * free name New only marks the creation, and CommitChanges then adds the list and writes its
 * settings. Member changes, Rename and Erase do not wait for a commit. GetAnyMoreUser stands
 * apart: it takes the list as an argument and searches it together with the lists nested in it.
 */
#include "automation/server/objects/list.h"

#include <deque>
#include <set>

namespace ole {

using Self = CDirvaleList;

const DispatchTable& CDirvaleList::Members() const
{
    static const DispatchTable kTable{
        IDirvaleList,
        {
            Property("ListName", &Self::FullName, Reported(&Self::Bind)),
            Property(
                "ListContact", [](Self& self) { return self.m_state.contact.Get(); }, Reported(&Self::SetContact)),
            Property(
                "ReadMemberType", [](Self& self) { return self.m_bound.memberType; }, Reported(&Self::SetMemberType)),
            FlagProperty("AllowUserNames", kAllowUserNames),
            FlagProperty("AllowServiceNames", kAllowServiceNames),
            FlagProperty("AllowListNames", kAllowListNames),
            FlagProperty("AllowTemplates", kAllowTemplates),
            FlagProperty("AllowRemNames", kAllowRemoteNames),
            FlagProperty("ListIsSelfModifying", kSelfModifying),
            FlagProperty("ListIsOpen", kOpen),
            Method("Renew", Reported(&Self::Renew)),
            Method("New", Reported(&Self::New)),
            Method("CommitChanges", Reported(&Self::CommitChanges)),
            Method("Erase", Reported(&Self::Erase)),
            Method("Rename", Reported(&Self::Rename)),
            Method("AddMember", Reported(&Self::AddMember)),
            Method("DeleteMember", Reported(&Self::DeleteMember)),
            Method("IsAMember", &Self::IsAMember),
            Method("ReadNextMember", &Self::ReadNextMember),
            Method("GetAnyMoreUser", &Self::GetAnyMoreUser),
        },
        {ObjectMembers()}};
    return kTable;
}

appfw::DispatchMember CDirvaleList::FlagProperty(std::string_view name, Flag flag)
{
    return Property(
        name, [flag](Self& self) { return (self.m_state.flags.Get() & flag) != 0; },
        [flag](Self& self, bool on) { self.FinishStatus(self.SetFlag(flag, on)); });
}

Status CDirvaleList::Bind(const std::string& name)
{
    // Settings of the list bound before must not reach this one, even if binding fails below.
    m_state = {};
    if (const Status status = BindName(name, Nicknames::Resolve))
        return status;
    if (const Status status = SetObjectClass(kList))
        return status;
    SelectFilter();
    // Both calls are made, so the administrator test also runs for a free name, where ReadList
    // answers VEV_DV_NOT_FOUND. SetFlag and SetContact need its result before the list is created.
    return FirstFailure({ReadList(), TestAdministrator()});
}

Status CDirvaleList::ReadList()
{
    // Either an object of another class has the name, or nothing has it yet.
    if (!IsBoundTo(kList))
        return m_bound.exists ? VEV_DV_EXISTS : VEV_DV_NOT_FOUND;
    return FirstFailure({ReadDescription(), m_state.flags.Read(Address()), m_state.contact.Read(Address())});
}

Status CDirvaleList::SetFlag(Flag flag, bool on)
{
    if (!m_bound.isAdministrator)
        return VEV_DV_ACCESS_DENIED;
    // With all flags set, 0x6BC, clearing kOpen (0x200) leaves 0x4BC. Nothing is sent before
    // CommitChanges.
    m_state.flags.Set(on ? m_state.flags.Get() | flag : m_state.flags.Get() & ~flag);
    return VEV_OK;
}

Status CDirvaleList::SetContact(const std::string& contact)
{
    if (!m_bound.isAdministrator)
        return VEV_DV_ACCESS_DENIED;
    m_state.contact.Set(contact);
    return VEV_OK;
}

Status CDirvaleList::New()
{
    if (m_bound.exists)
        return VEV_DV_EXISTS;
    m_state.creationPending = true;
    return VEV_OK;
}

Status CDirvaleList::CommitChanges()
{
    // A failed creation leaves the mark set, so the next commit tries again.
    if (m_state.creationPending) {
        if (const Status status = CreateObject([this] { return Add(); }, [this] { return IsUntouched(); }))
            return status;
        m_state.creationPending = false;
        m_state.created = true;
    }
    // m_bound.exists is not set by a creation here, so `created` lets this and later commits pass.
    if (!IsBoundTo(kList) && !m_state.created)
        return VEV_DV_EXISTS;
    if (const Status status = VerifyName())
        return status;
    // All three are tried, and a ListSetting keeps its changed mark after a failed write, so a
    // later commit sends it again. The flags go last: IsUntouched takes their absence as a sign
    // that a creation went no further.
    return FirstFailure({WriteDescription(), m_state.contact.Write(Address()), m_state.flags.Write(Address())});
}

Status CDirvaleList::Add()
{
    const Status status = VevAddSDvList(Session(), FullName().c_str(), m_bound.description.c_str());
    // The description went out with the creation, so success drops the mark, while failure leaves
    // it as it was.
    m_bound.descriptionChanged &= status != VEV_OK;
    return status;
}

/// Whether nobody has gone on with the list after its creation.
bool CDirvaleList::IsUntouched()
{
    uint32_t flags = 0;
    auto members = orvex::DirectoryListing::Members(Session(), FullName());
    // Next also yields nothing when the listing fails, so Status is asked after it. An outcome
    // other than VEV_ATTR_NOT_FOUND, even a failed read, counts as touched.
    return !members.Next() && !members.Status() &&
           ReadValue(Address(), kListFlagsAttribute, flags) == VEV_ATTR_NOT_FOUND;
}

Status CDirvaleList::Erase()
{
    const Status status = EraseWithNicknames(kList, VevDeleteSDvList);
    if (!status) {
        m_state = {};
        ResetObject();
    }
    return status;
}

Status CDirvaleList::Rename(const std::string& oldName, const std::string& newName)
{
    return RenameObject(VEV_CLASS_LIST, oldName, newName);
}

Status CDirvaleList::AddMember(const std::string& member)
{
    // If the name had become a nickname, the member would be added to whatever that stands for.
    const Status status = IsBoundTo(kList) ? VerifyName() : VEV_DV_NOT_FOUND;
    return status ? status : VevAddSDvMember(Session(), member.c_str(), FullName().c_str());
}

Status CDirvaleList::DeleteMember(const std::string& member)
{
    const Status status = IsBoundTo(kList) ? VerifyName() : VEV_DV_NOT_FOUND;
    return status ? status : VevDeleteSDvMember(Session(), member.c_str(), FullName().c_str());
}

bool CDirvaleList::IsAMember(const std::string& member, bool indirectly)
{
    if (!IsBoundTo(kList))
        return FinishStatus(VEV_DV_NOT_FOUND);
    uint16_t isMember = 0;
    // False with a stored status of 0 means that the name is no member; with another status, the
    // test itself failed.
    return FinishStatus(VevTestSDvMembership(Session(), member.c_str(), FullName().c_str(), indirectly, &isMember)) &&
           isMember;
}

Status CDirvaleList::SetMemberType(int32_t types)
{
    m_bound.memberType = types;
    // The types are a mask for ReadNextMember, and a new mask begins again at the first member.
    m_bound.members.Restart();
    return types == kNextLevelDown ? VEV_DV_BAD_ARGUMENT : VEV_OK;
}

bool CDirvaleList::ReadNextMember(TextBuffer name, int32_t& type)
{
    if (!IsBoundTo(kList))
        return FinishStatus(VEV_DV_NOT_FOUND);
    const auto start = [this] { return orvex::DirectoryListing::Members(Session(), FullName()); };
    while (const auto next = m_bound.members.Next(m_session, start)) {
        // A member that cannot be looked up is shown whatever was asked for, or nobody could take it off the list.
        ResolvedObject member;
        if (ResolveObjectName(Session(), *next, member) || (member.classCode & m_bound.memberType)) {
            type = member.classCode;
            return FinishStatus(DeliverName(name, *next));
        }
    }
    // The answer is false whatever Ending gives, so the client tells the end from a failure by the
    // status.
    FinishStatus(m_bound.members.Ending());
    return false;
}

// Tells whether the list, nested lists included, holds a user other than `user`, searching breadth
// first. If L holds U and the list M, and M holds U and V, the first listing skips U and queues M,
// and V then gives true. False also covers a failed lookup or listing, and no status is stored.
bool CDirvaleList::GetAnyMoreUser(const std::string& user, const std::string& list)
{
    // A name is followed only once, so lists that contain each other cannot keep the search going.
    std::set<std::string, base::LessNoCase> seen{list};
    std::deque<orvex::DirectoryListing> queue{orvex::DirectoryListing::Members(Session(), list)};
    for (; !queue.empty(); queue.pop_front()) {
        // push_back on a deque leaves references to its elements valid, so the front listing can
        // be read while others are queued.
        for (const char* member : queue.front()) {
            const std::string name(orvex::WithoutRemark(member));
            if (SameName(name, user) || !seen.insert(name).second)
                continue;
            VEV_ASSOC_RECORD record{};
            std::string fullName;
            const Status status = ReadMainRecord({Session(), name.c_str(), VEV_CLASS_ANY}, record, fullName);
            // A name refused as such is expanded into a listing of names, whose entries are then
            // treated like members.
            if (status == VEV_DV_BAD_NAME)
                queue.push_back(orvex::DirectoryListing::Names(Session(), name));
            else if (status)
                return false;
            else if (record.kind == VEV_KIND_LIST)
                queue.push_back(orvex::DirectoryListing::Members(Session(), fullName));
            else if (record.kind == VEV_KIND_USER && !SameName(fullName, user))
                return true;
        }
        // A listing that broke off may have held another user, so the search cannot go on as if it
        // were complete.
        if (queue.front().Status())
            return false;
    }
    return false;
}

} // namespace ole
