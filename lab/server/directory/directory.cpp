/*
 * Keeps groups and items in one map under their folded names and decides who may change them. Add
 * refuses an item whose group is missing and Remove takes a group's items along, and SecurityOf
 * counts on both. Find is the basic look-up; Resolve follows nicknames on top of it, IsMember
 * walks nested lists with Resolve, and the administrator checks rest on IsMember. Pointers handed
 * out lead into the map itself, so they hold until that entry is removed.
 */
#include "lab/server/directory/directory.h"

#include <algorithm>
#include <set>

namespace lab {
namespace {

const ServiceRegistration<Directory> kRegistration;

constexpr size_t kGroupParts = 2;
constexpr size_t kItemParts = 3;

// The size limits are exclusive: a part as long as its constant is refused. An item is first
// judged by its parent, so "Gateway@Mail@Acme" has "Acme" and "Mail" measured before "Gateway".
VEV_STATUS CheckShape(const DirectoryObject& object)
{
    const bool isGroup = object.objectClass == VEV_CLASS_GROUP;
    const std::string group = isGroup ? object.name : ParentOf(object.name);
    if (PartCount(object.name) != (isGroup ? kGroupParts : kItemParts) || IsPattern(object.name) ||
        FirstPartOf(object.name).empty() || ParentOf(group).empty())
        return isGroup ? VEV_DV_BAD_GROUP_NAME : VEV_DV_BAD_NAME;
    if (ParentOf(group).size() >= VEV_NAME_PART_SIZE)
        return VEV_DV_ORG_TOO_LONG;
    if (FirstPartOf(group).size() >= VEV_NAME_PART_SIZE)
        return VEV_DV_GROUP_TOO_LONG;
    return FirstPartOf(object.name).size() < VEV_ITEM_NAME_SIZE ? VEV_OK : VEV_DV_ITEM_TOO_LONG;
}

} // namespace

DirectoryObject* Directory::Find(std::string_view name)
{
    const auto found = m_objects.find(FoldName(name));
    return found == m_objects.end() ? nullptr : &found->second;
}

DirectoryObject* Directory::Resolve(std::string_view name, uint16_t objectClass)
{
    DirectoryObject* object = Find(name);
    // Nicknames that form a ring lead nowhere.
    constexpr int kLongestChain = 16;
    // Up to 16 nicknames are followed; if the object is still a nickname at step 16 the result is
    // null, which also ends a ring. Asking for the nickname class skips the loop.
    for (int steps = 0; object && object->objectClass == VEV_CLASS_NICKNAME && objectClass != VEV_CLASS_NICKNAME;
         ++steps)
        object = steps < kLongestChain ? Find(object->target) : nullptr;
    return object && (objectClass == VEV_CLASS_ANY || object->objectClass == objectClass) ? object : nullptr;
}

DirectoryObject* Directory::GroupOf(std::string_view name)
{
    // "Gateway@Mail@Acme" has three parts and looks up "Mail@Acme"; a name with another number of
    // parts is looked up whole.
    return Find(PartCount(name) == kItemParts ? ParentOf(name) : name);
}

std::optional<std::string> Directory::FindOrganization(std::string_view name) const
{
    for (const auto& [key, object] : m_objects) {
        if (object.objectClass == VEV_CLASS_GROUP && SameName(ParentOf(object.name), name))
            return ParentOf(object.name);
    }
    return std::nullopt;
}

VEV_STATUS Directory::WhyMissing(std::string_view name)
{
    if (name.find('[') != name.npos)
        return VEV_DV_BAD_CHARACTER;
    if (name.empty() || IsPattern(name) || PartCount(name) > kItemParts)
        return VEV_DV_BAD_NAME;
    if (GroupOf(name))
        return VEV_DV_NOT_FOUND;
    // Without an "@", rfind gives npos and adding one wraps to 0, so the whole name is tried as
    // the organization.
    return FindOrganization(name.substr(name.rfind('@') + 1)) ? VEV_DV_NO_SUCH_GROUP : VEV_DV_NO_SUCH_ORG;
}

VEV_STATUS Directory::Add(DirectoryObject object)
{
    if (const VEV_STATUS status = CheckShape(object))
        return status;
    const bool isGroup = object.objectClass == VEV_CLASS_GROUP;
    if (Find(object.name))
        return isGroup ? VEV_DV_GROUP_EXISTS : VEV_DV_EXISTS;
    if (!isGroup && !GroupOf(object.name))
        return WhyMissing(object.name);

    // What exists already keeps its spelling.
    const std::string parent = ParentOf(object.name);
    object.name = FirstPartOf(object.name) + '@' +
                  (isGroup ? FindOrganization(parent).value_or(parent) : GroupOf(object.name)->name);
    // MemberAfter does a binary search on the members, so they must enter the map in folded order.
    std::ranges::sort(object.members, {}, FoldName);
    std::string key = FoldName(object.name);
    m_objects.emplace(std::move(key), std::move(object));
    return VEV_OK;
}

void Directory::Remove(std::string_view name)
{
    // The caller's view may point into the entry about to be erased, as it does in DeleteGroup, so
    // from here on only this copy is used.
    const std::string key = FoldName(name);
    m_objects.erase(key);
    if (PartCount(key) == kGroupParts)
        std::erase_if(m_objects, [&](const auto& entry) { return ParentOf(entry.first) == key; });
}

bool Directory::IsMember(std::string_view name, std::string_view list, bool indirect)
{
    // Null when the name leads to no object; then only an entry that spells the name itself can
    // match, not a pattern.
    const DirectoryObject* candidate = indirect ? Resolve(name) : nullptr;
    // Lists may hold each other.
    std::set<const DirectoryObject*> seen{nullptr};
    for (std::vector pending{Resolve(list, VEV_CLASS_LIST)}; !pending.empty();) {
        const DirectoryObject* current = pending.back();
        pending.pop_back();
        // The null placed in the set beforehand makes this test also drop members that are not
        // lists, before current is dereferenced.
        if (!seen.insert(current).second)
            continue;
        for (const std::string& member : current->members) {
            if (SameName(member, name))
                return true;
            if (candidate && (Resolve(WithoutRemark(member)) == candidate || MatchesPattern(member, candidate->name)))
                return true;
            if (indirect)
                pending.push_back(Resolve(member, VEV_CLASS_LIST));
        }
    }
    return false;
}

bool Directory::IsAdministrator(std::string_view user, std::string_view name)
{
    const DirectoryObject* group = GroupOf(name);
    // Without a group the answer is no; the rule that a missing list admits everyone needs an
    // existing group.
    if (!group)
        return false;
    const DirectoryObject* list = Resolve(VEV_ADMIN_LIST_NAME "@" + group->name, VEV_CLASS_LIST);
    return !list || list->members.empty() || IsMember(user, list->name);
}

bool Directory::IsServerAdministrator(std::string_view user, std::string_view server)
{
    return IsAdministrator(user, ServerGroup(server));
}

std::span<const uint8_t> Directory::SecurityOf(const DirectoryObject& user)
{
    // Add and Remove see to it that a stored user has a group. A user marked as having security
    // but without a record gets the empty span, not the group's record.
    const DirectoryObject* holder = user.account.hasSecurity ? &user : GroupOf(user.name);
    const auto record = holder->records.find(VEV_RECORD_SECURITY);
    return record == holder->records.end() ? std::span<const uint8_t>() : record->second;
}

} // namespace lab
