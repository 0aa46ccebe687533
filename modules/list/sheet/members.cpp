#include "modules/list/sheet/members.h"

#include "lib/wire/outcome.h"
#include "modules/list/resource.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <set>

namespace list {
namespace {

using namespace dirvale;
using MemberList = std::vector<ListMember>;

constexpr int32_t kEveryMember = kAnyObject | kGroup | kOrganization;

bool IsService(const ListMember& member)
{
    return member.type == kService || member.type == kFileService || member.type == kPrintService;
}

MemberList Without(MemberList members, const MemberList& others)
{
    std::set<std::string_view, base::LessNoCase> names;
    for (const ListMember& other : others)
        names.insert(other.name);
    std::erase_if(members, [&](const ListMember& member) { return names.contains(member.name); });
    return members;
}

void Erase(MemberList& members, const ListMember& member)
{
    std::erase_if(members, [&](const ListMember& other) { return base::EqualsNoCase(other.name, member.name); });
}

} // namespace

void Members::Read()
{
    m_entries.clear();
    m_list.SetReadMemberType(kEveryMember);
    while (auto member = m_list.ReadNextMember())
        m_entries.push_back(std::move(*member));
    m_stored = m_entries;
    if (m_list.ObjectErrorCode() != VEV_DV_NO_MORE)
        Succeeded(m_list);
}

int Members::Find(std::string_view name) const
{
    const auto found = std::ranges::find_if(
        m_entries, [name](const ListMember& entry) { return base::EqualsNoCase(entry.name, name); });
    return found == m_entries.end() ? -1 : found - m_entries.begin();
}

bool Members::Reached(int32_t alreadySo) const
{
    return m_list.ObjectErrorCode() == alreadySo || Succeeded(m_list);
}

bool Members::LeavesAnAdministrator(const ListMember& leaving) const
{
    const auto isOtherUser = [&](const ListMember& entry) { return &entry != &leaving && entry.type == kUser; };
    const auto leadsToUser = [&](const ListMember& entry) {
        return &entry != &leaving && !IsService(entry) && m_list.GetAnyMoreUser(leaving.name, entry.name);
    };
    return IsService(leaving) || std::ranges::any_of(m_entries, isOtherUser) ||
           std::ranges::any_of(m_entries, leadsToUser);
}

bool Members::Remove(int index)
{
    if (m_entries.size() == 1) {
        appfw::ShowMessage(IDS_LAST_ENTRY);
        return false;
    }
    if (m_document.IsAdminList() && !LeavesAnAdministrator(m_entries.at(index))) {
        appfw::ShowMessage(IDS_LAST_ADMINISTRATOR);
        return false;
    }
    m_entries.erase(m_entries.begin() + index);
    return true;
}

bool Members::Store(std::string_view caller)
{
    if (m_unsure) {
        const bool isMember = m_list.IsAMember(m_unsure->name, false);
        if (!Succeeded(m_list))
            return false;
        Erase(m_stored, *m_unsure);
        if (isMember)
            m_stored.push_back(*m_unsure);
    }

    MemberList leaving = Without(m_stored, m_entries);
    // Administrators who hand over lose the right to write with their own entry, so that goes last of all.
    std::ranges::stable_partition(leaving, [&](const auto& entry) { return !base::EqualsNoCase(entry.name, caller); });

    bool accepted = true;
    for (const ListMember& member : Without(m_entries, m_stored)) {
        m_unsure = member;
        m_list.AddMember(member.name);
        if (Reached(VEV_DV_ALREADY_MEMBER)) {
            m_stored.push_back(member);
            continue;
        }
        if (wire::IsOutage(m_list.ObjectErrorCode()))
            return false;
        accepted = false;
        Erase(m_entries, member);
        // Nor may they leave before their successors have arrived.
        if (m_document.IsAdminList())
            std::ranges::move(std::exchange(leaving, {}), std::back_inserter(m_entries));
    }
    for (const ListMember& member : leaving) {
        m_unsure = member;
        m_list.DeleteMember(member.name);
        if (Reached(VEV_DV_NOT_MEMBER)) {
            Erase(m_stored, member);
            continue;
        }
        if (wire::IsOutage(m_list.ObjectErrorCode()))
            return false;
        accepted = false;
        m_entries.push_back(member);
    }
    m_unsure.reset();
    return accepted;
}

} // namespace list
