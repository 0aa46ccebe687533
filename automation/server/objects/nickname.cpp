#include "automation/server/objects/nickname.h"

#include <set>

namespace ole {

using Self = CDirvaleNickName;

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
    if (const Status status = BindName(name, Nicknames::Keep))
        return status;
    // Asked for a nickname of another object's name, the directory finds none.
    if (const Status status = SetObjectClass(kNickname))
        return m_bound.exists && status == VEV_DV_NOT_FOUND ? VEV_DV_BAD_NAME : status;
    if (m_bound.classCode != kNickname)
        return VEV_DV_BAD_NAME;
    SelectFilter();
    const Status status = m_bound.exists ? FirstFailure({ReadTargets(), ReadDescription()}) : VEV_DV_NOT_FOUND;
    return FirstFailure({status, TestAdministrator()});
}

Status CDirvaleNickName::LookUp(const std::string& name, Target& target)
{
    ResolvedObject object;
    const Status status = ResolveObjectName(Session(), name, object);
    target = {name, status ? kUnknownClass : object.classCode, !status && object.type != VEV_CLASS_ANY, object.target};
    return status;
}

Status CDirvaleNickName::ReadTargets()
{
    Target self;
    if (const Status status = LookUp(FullName(), self))
        return status;
    // A target that is gone does not make the nickname unreadable, or it could never be erased.
    LookUp(self.next, m_state.resolved);

    Target& real = m_state.real = m_state.resolved;
    std::set<std::string, base::LessNoCase> visited{FullName()};
    while (real.classCode == kNickname && visited.insert(real.name).second)
        LookUp(std::string(real.next), real);
    // Nicknames that form a ring stand for nothing.
    real.exists &= real.classCode != kNickname;
    return VEV_OK;
}

Status CDirvaleNickName::New(const std::string& target)
{
    if (const Status status = EnsureSession())
        return status;
    LookUp(target, m_state.resolved);
    return m_state.resolved.exists ? VEV_OK : VEV_DV_NOT_FOUND;
}

Status CDirvaleNickName::CommitChanges()
{
    if (const Status status = EnsureSession())
        return status;
    if (!m_state.halfCreated) {
        if (const Status status = VevAddSDvNickname(Session(), FullName().c_str(), m_state.resolved.name.c_str()))
            return status;
    }
    const Status status = WriteDescription();
    m_state.halfCreated = status != VEV_OK;
    return status;
}

Status CDirvaleNickName::Erase()
{
    if (const Status status = EnsureSession())
        return status;
    const Status status = EraseWithNicknames(kNickname, VevDeleteSDvNickname);
    m_bound.exists &= status != VEV_OK;
    return status;
}

} // namespace ole
