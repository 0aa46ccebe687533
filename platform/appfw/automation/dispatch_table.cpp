#include "platform/appfw/automation/dispatch_table.h"

namespace appfw {

DispatchTable::DispatchTable(const DispatchInterface& dispatch, const DispatchMembers& own,
                             std::initializer_list<DispatchMembers> shared)
    : m_interface(dispatch)
{
    Add(own);
    for (const DispatchMembers& members : shared)
        Add(members);
    for (const std::string_view name : dispatch.members) {
        if (!Find(dispatch.IdOf(name)))
            throw std::logic_error("Nothing serves the member " + std::string(name));
    }
}

void DispatchTable::Add(const DispatchMembers& members)
{
    for (const DispatchMember& member : members) {
        if (const DISPID id = m_interface.IdOf(member.name); id != DISPID_UNKNOWN)
            m_members.try_emplace(id, member);
    }
}

const DispatchMember* DispatchTable::Find(DISPID id) const
{
    const auto found = m_members.find(id == DISPID_VALUE ? m_interface.IdOf(m_interface.defaultMember) : id);
    return found == m_members.end() ? nullptr : &found->second;
}

} // namespace appfw
