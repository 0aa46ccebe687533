// Completing and listing names, and the members of lists.
#include "lab/server/directory/sessions.h"

#include <algorithm>

namespace lab {
namespace {

/// Names by their folded form, which is the order of every listing.
using SortedNames = std::map<std::string, std::string>;

/// One more than a page holds, to tell whether another follows.
constexpr size_t kLookAhead = VEV_NAMES_PER_PAGE + 1;

// The initializers read the request in the order in which the fields are declared, so moving a
// field would mix up the values.
struct Query {
    std::string pattern;
    uint16_t level;
    uint16_t objectClass;
    std::vector<uint16_t> subtypes;

    explicit Query(DirectoryCall& call) : pattern(call.in.Text()), level(call.in.U16()), objectClass(call.in.U16())
    {
        // Completing needs the level, which comes after the pattern in the request, so it cannot
        // happen in the initializer.
        pattern = call.Complete(pattern, level);
        call.in.U16();
        for (uint16_t count = call.in.U16(); count > 0; --count)
            subtypes.push_back(call.in.U16());
    }

    // An empty list of subtypes accepts them all. The pattern also settles the number of parts, so
    // "*@Mail@Acme" finds items of that group but not the group itself.
    bool Accepts(const DirectoryObject& object) const
    {
        return (objectClass == VEV_CLASS_ANY || objectClass == object.objectClass) &&
               (subtypes.empty() || std::ranges::count(subtypes, object.subtype)) &&
               MatchesPattern(pattern, object.name);
    }
};

SortedNames FindObjects(const Directory& directory, const Query& query, const std::string& after)
{
    SortedNames names;
    const auto& all = directory.All();
    // Starting strictly behind the last delivered name works even if that name has since been
    // removed. The search stops one name past a full page, which is enough for SendPage to see
    // that more follow.
    for (auto entry = all.upper_bound(after); entry != all.end() && names.size() < kLookAhead; ++entry) {
        if (query.Accepts(entry->second))
            names.emplace(entry->first, entry->second.name);
    }
    return names;
}

SortedNames FindOrganizations(const Directory& directory, const Query& query, const std::string& after)
{
    SortedNames names;
    // This cannot stop early like FindObjects, since groups are not sorted by organization:
    // "a@Zeta" comes before "b@Acme". An organization with several groups is entered once, in the
    // spelling of the first.
    for (const auto& [key, object] : directory.All()) {
        if (object.objectClass == VEV_CLASS_GROUP && ParentOf(key) > after &&
            MatchesPattern(query.pattern, ParentOf(key)))
            names.emplace(ParentOf(key), ParentOf(object.name));
    }
    return names;
}

void Complete(DirectoryCall& call)
{
    const std::string name = call.in.Text();
    const uint16_t level = call.in.U16();
    if (level == VEV_LEVEL_ORG) {
        const auto organization = call.directory.FindOrganization(name);
        if (!organization)
            Fail(VEV_DV_NO_SUCH_ORG);
        call.out.Text(*organization);
    } else {
        // Below the organization level the answer is the stored name of the object, so the caller
        // also learns its proper spelling.
        const uint16_t objectClass = level == VEV_LEVEL_GROUP ? VEV_CLASS_GROUP : VEV_CLASS_ANY;
        call.out.Text(call.Require(call.Complete(name, level), objectClass).name);
    }
}

/// The lab has no local names, and hands the caller's two texts back.
void LocalName(DirectoryCall& call)
{
    call.in.U16();
    // Called for its check alone; the object it returns is not used.
    call.Require(call.in.Text());
    call.out.Text(call.in.Text());
    call.out.Text(call.in.Text());
}

// The member comes before the list in the request, and the field order keeps the reads that way.
// The list is a reference into the directory, so changes made through it are lasting.
struct Membership {
    std::string member;
    DirectoryObject& list;

    explicit Membership(DirectoryCall& call)
        : member(call.Complete(call.in.Text())), list(call.Require(call.in.Text(), VEV_CLASS_LIST))
    {
    }

    /// The list's flags may let others than administrators change it, but never that of the administrators.
    void RequireChangeable(const DirectoryCall& call) const
    {
        constexpr uint32_t kSelfModifying = 0x80, kOpen = 0x200;
        const auto stored = list.FindAttribute(kListFlagsAttribute);
        // An attribute of another type or without a value counts as no flags, which leaves the
        // list to administrators. Count has to be checked before a number is decoded.
        const bool applies = stored && stored->type == VEV_ATTR_INTEGER && stored->Count() > 0 &&
                             !SameName(FirstPartOf(list.name), VEV_ADMIN_LIST_NAME);
        const uint32_t flags = applies ? Decoder(stored->data).U32() : 0;
        // With only 0x80 set, users may add or remove their own name, while another name takes an
        // administrator. With 0x200 set, nobody is checked.
        if (!(flags & kOpen) && !((flags & kSelfModifying) && SameName(member, call.user)))
            call.RequireAdministrator(list);
    }
};

// The first member behind a folded name. The binary search needs the members in folded order; Add
// sorts them, and AddMember inserts at the place found here.
auto MemberAfter(const DirectoryObject& list, const std::string& folded)
{
    return std::ranges::upper_bound(list.members, folded, {}, FoldName);
}

void AddMember(DirectoryCall& call)
{
    const Membership names(call);
    const auto& [member, list] = names;
    names.RequireChangeable(call);
    // Only the list's own entries count, so a name that is already covered by a pattern or a
    // nested list can still be added.
    if (call.directory.IsMember(member, list.name, false))
        Fail(VEV_DV_ALREADY_MEMBER);
    const std::string name = WithoutRemark(member);
    const DirectoryObject* object = call.directory.Find(name);
    // A pattern need not name an object, but a plain name must exist.
    if (!object && !IsPattern(name))
        Fail(call.directory.WhyMissing(name));
    // The object's stored spelling replaces the caller's, and the remark is put back:
    // "gateway@mail@acme[ann]" becomes "Gateway@Mail@Acme[ann]".
    const std::string entry = object ? object->name + member.substr(name.size()) : member;
    list.members.insert(MemberAfter(list, FoldName(entry)), entry);
}

void DeleteMember(DirectoryCall& call)
{
    const Membership names(call);
    names.RequireChangeable(call);
    // The whole entry is compared, remark included, so an entry with a remark is deleted only when
    // the request gives that remark too.
    if (!std::erase_if(names.list.members, [&](const std::string& member) { return SameName(member, names.member); }))
        Fail(VEV_DV_NOT_MEMBER);
}

void TestMembership(DirectoryCall& call)
{
    const auto [member, list] = Membership(call);
    // The flag is the last field of the request, so it may be read only after Membership has taken
    // both names.
    call.out.U16(call.directory.IsMember(member, list.name, call.in.U16() != 0));
}

class NameProcedures {
public:
    explicit NameProcedures(Network& network)
    {
        // The two listings are bound to this object because they share its cursors and switches;
        // the others are plain functions without state.
        network.Service<DirectorySessions>().Serve({{6, std::bind_front(&NameProcedures::ListNames, this)},
                                                    {7, AddMember},
                                                    {8, DeleteMember},
                                                    {9, TestMembership},
                                                    {10, std::bind_front(&NameProcedures::ListMembers, this)},
                                                    {15, Complete},
                                                    {51, LocalName}});
        // Both commands only switch on; nothing here sets the flags back.
        network.OnCommand("directory.end-with-cursor", [this](const auto&) { return m_endWithCursor = true, ""; });
        network.OnCommand("directory.empty-pages", [this](const auto&) { return m_emptyPages = true, ""; });
    }

private:
    /// Cursors stand for the last name delivered, so they outlive sessions and changes to the directory.
    struct Position {
        std::string after;
        bool paused = false; ///< an empty page was sent from here
    };

    Position ReadCursor(DirectoryCall& call) const
    {
        // Cursor 0 begins at the start. Reading a cursor does not use it up, so the same page can
        // be asked for again.
        const uint16_t cursor = call.in.U16();
        if (cursor != 0 && !m_positions.contains(cursor))
            Fail(VEV_DV_BAD_ARGUMENT);
        return cursor ? m_positions.at(cursor) : Position{};
    }

    uint16_t NewCursor(const Position& position)
    {
        // Counts 1 to 65535 and then starts at 1 again, skipping 0, which stands for the start or
        // the end of a listing. After a full round the oldest positions are overwritten.
        m_lastCursor = m_lastCursor % UINT16_MAX + 1;
        m_positions[m_lastCursor] = position;
        return m_lastCursor;
    }

    /// `rest` starts with the first name not yet delivered.
    void SendPage(DirectoryCall& call, const Position& from, SortedNames rest)
    {
        uint16_t cursor = 0;
        // The new cursor keeps the same place but is marked as paused, so the next call delivers
        // the names. The cursor made for that page is not paused, so another empty page comes
        // before the one after it.
        if (!rest.empty() && m_emptyPages && !from.paused) {
            cursor = NewCursor({from.after, true});
            rest.clear();
        } else if (rest.size() > VEV_NAMES_PER_PAGE || (!rest.empty() && !m_endWithCursor)) {
            // Passing the end as a bound keeps next from running past a page that is not full. The
            // cut must come before the cursor is made, which takes the last name that remains.
            rest.erase(std::ranges::next(rest.begin(), VEV_NAMES_PER_PAGE, rest.end()), rest.end());
            cursor = NewCursor({rest.rbegin()->first});
        }
        call.out.U16(cursor).U16(VEV_KIND_NAMES).U16(rest.size());
        for (const auto& [key, name] : rest)
            call.out.Text(name);
    }

    void ListNames(DirectoryCall& call)
    {
        // The query is read anew with each request and before the cursor, which remembers only a
        // folded name and not what was searched for.
        const Query query(call);
        const Position from = ReadCursor(call);
        const auto find = query.level == VEV_LEVEL_ORG ? FindOrganizations : FindObjects;
        SortedNames rest = find(call.directory, query, from.after);
        // Unless listings end with cursor 0, even the last page gets a cursor, and this failure on
        // the following call is how the caller learns of the end.
        if (rest.empty() && !m_endWithCursor)
            Fail(VEV_DV_NO_MORE);
        SendPage(call, from, std::move(rest));
    }

    void ListMembers(DirectoryCall& call)
    {
        const DirectoryObject& list = call.Require(call.in.Text(), VEV_CLASS_LIST);
        const Position from = ReadCursor(call);
        SortedNames rest;
        for (auto next = MemberAfter(list, from.after); next != list.members.end() && rest.size() < kLookAhead; ++next)
            rest.emplace(FoldName(*next), *next);
        // Unlike ListNames, a list with nothing left gives an empty page with cursor 0 and no
        // failure.
        SendPage(call, from, std::move(rest));
    }

    // Positions stay here after use, until NewCursor comes round to their number again.
    std::map<uint16_t, Position> m_positions;
    uint16_t m_lastCursor = 0;
    /// The last page of names has cursor 0, and nothing follows it.
    bool m_endWithCursor = false;
    /// An empty page comes before each page of names.
    bool m_emptyPages = false;
};

const ServiceRegistration<NameProcedures> kRegistration;

} // namespace
} // namespace lab
