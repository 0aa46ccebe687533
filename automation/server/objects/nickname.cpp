/*
 * Binds a nickname, follows it to what it stands for, and creates, describes or deletes it. Bind
 * fills m_state.resolved with the next name and m_state.real with the end of the chain. To create
 * one, bind a free name, let New choose the target in m_state.resolved, and call CommitChanges.
 * The `created` and `undescribed` fields carry the outcome of a commit over to the next commit or
 * to Erase, because the binding itself is not read again.
 */
#include "automation/server/objects/nickname.h"

#include "lib/wire/outcome.h"

#include <algorithm>
#include <set>

namespace ole {
namespace {

using Self = CDirvaleNickName;

} // namespace

const DispatchTable& CDirvaleNickName::Members() const
{
    static const DispatchTable kTable{
        IDirvaleNickName,
        {
            Property("NickName", &Self::FullName, Reported(&Self::Bind)),
            ReadOnly("ResolvedName", [](Self& self) { return self.m_state.resolved.name; }),
            ReadOnly("ResolvedObjectExists", [](Self& self) { return self.m_state.resolved.exists; }),
            ReadOnly("ResolvedObjectType", [](Self& self) { return self.m_state.resolved.classCode; }),
            ReadOnly("RealName", [](Self& self) { return self.m_state.real.name; }),
            ReadOnly("RealObjectExists", [](Self& self) { return self.m_state.real.exists; }),
            ReadOnly("RealObjectType", [](Self& self) { return self.m_state.real.classCode; }),
            // Unlike the other objects', this write clears the status.
            Property("SearchPattern", &Self::NicknamePattern,
                     [](Self& self, const std::string& scope) {
                         self.ClearStatus();
                         self.SetNicknameScope(scope);
                     }),
            Method("Renew", Reported(&Self::Renew)),
            Method("New", Reported(&Self::New)),
            Method("CommitChanges", Reported(&Self::CommitChanges)),
            Method("Erase", Reported(&Self::Erase)),
        },
        {ObjectMembers()}};
    return kTable;
}

Status CDirvaleNickName::Bind(const std::string& name)
{
    m_state = {};
    // Keep binds the nickname itself and not the object behind it.
    if (const Status status = BindName(name, Nicknames::Keep))
        return status;
    // Asked for a nickname of another object's name, the directory finds none.
    if (const Status status = SetObjectClass(kNickname))
        return m_bound.exists && wire::MeansNoObject(status) ? VEV_DV_BAD_NAME : status;
    if (m_bound.classCode != kNickname)
        return VEV_DV_BAD_NAME;
    SelectFilter();
    const Status status = m_bound.exists ? FirstFailure({ReadTargets(), ReadDescription()}) : VEV_DV_NOT_FOUND;
    // The administrator test runs for a free name too, but an earlier failure is the one reported.
    return FirstFailure({status, TestAdministrator()});
}

// A name that nobody has is no failure: the answer is VEV_OK, and the target holds that name
// alone. Callers therefore have to test `exists` as well as the status.
Status CDirvaleNickName::LookUp(const std::string& name, Target& target)
{
    ResolvedObject object;
    const Status status = ResolveObjectName(Session(), name, object);
    if (!status) {
        // A name found with the type VEV_CLASS_ANY counts as one whose object does not exist.
        target = {object.name, object.classCode, object.type != VEV_CLASS_ANY, object.target};
        return VEV_OK;
    }
    target = {name};
    return wire::MeansNoObject(status) ? VEV_OK : status;
}

// If A stands for B and B for the user C, resolved becomes B and real becomes C. If B stands for A
// again, the walk returns to A, which is in `visited`, and stops with real.exists false.
Status CDirvaleNickName::ReadTargets()
{
    Target self;
    if (const Status status = LookUp(FullName(), self); status || !self.exists)
        return FirstFailure({status, VEV_DV_NOT_FOUND});
    Status status = LookUp(self.next, m_state.resolved);

    Target& real = m_state.real = m_state.resolved;
    std::set<std::string, base::LessNoCase> visited{FullName()};
    while (real.classCode == kNickname && visited.insert(real.name).second)
        status = LookUp(std::string(real.next), real);
    // Nicknames that form a ring stand for nothing.
    real.exists &= real.classCode != kNickname;
    return status;
}

/// The target's name is hashed, so it has to be spelled in full, and as the directory spells it.
Status CDirvaleNickName::New(const std::string& target)
{
    // Only the target is chosen here; CommitChanges adds the nickname.
    if (const Status status = EnsureSession())
        return status;
    Target& resolved = m_state.resolved;
    Status status = LookUp(target, resolved);
    // A partial name looks like a nickname for the full one.
    if (resolved.classCode == kNickname && std::ranges::count(resolved.name, '@') < 2)
        status = LookUp(std::string(resolved.next), resolved);
    return status || resolved.exists ? status : VEV_DV_NOT_FOUND;
}

Status CDirvaleNickName::CommitChanges()
{
    if (const Status status = EnsureSession())
        return status;
    const std::string& target = m_state.resolved.name;
    // When an earlier commit added the nickname for this same target but could not describe it,
    // only the description is still to be written. Adding it again would meet the nickname already
    // there.
    if (m_state.undescribed.empty() || !SameName(m_state.undescribed, target)) {
        const auto add = [&] { return VevAddSDvNickname(Session(), FullName().c_str(), target.c_str()); };
        if (const Status status = CreateObject(add, [this] { return IsUntouched(); }))
            return status;
        m_state.created = true;
    }
    const Status status = WriteDescription();
    // Remembers the target for which the description is still missing, or forgets it after a
    // success.
    m_state.undescribed = status ? target : "";
    return status;
}

/// Whether it stands for the wanted name, and nobody has described it.
bool CDirvaleNickName::IsUntouched()
{
    Target self;
    std::string description;
    // LookUp gives VEV_OK for a missing name too, so the comparison with the target has to follow.
    // A description that could not be read counts as present.
    return !LookUp(FullName(), self) && SameName(self.next, m_state.resolved.name) &&
           ReadValue(Address(), kDescriptionAttribute, description) == VEV_ATTR_NOT_FOUND;
}

Status CDirvaleNickName::Erase()
{
    if (const Status status = EnsureSession())
        return status;
    // A nickname added by CommitChanges is still bound as not existing, so it is marked as
    // existing before the base is asked to delete it.
    m_bound.exists |= std::exchange(m_state.created, false);
    const Status status = EraseWithNicknames(kNickname, VevDeleteSDvNickname);
    // Only a success makes the name free again; after a failure Erase can be repeated.
    m_bound.exists &= status != VEV_OK;
    if (!status)
        m_state.undescribed.clear();
    return status;
}

} // namespace ole
