// The directory's content. The lab keeps one copy, which all its servers share. Every look-up ignores case and accents.
#pragma once

#include "lab/server/directory/names.h"
#include "lab/server/directory/object.h"
#include "lab/server/network.h"

namespace lab {

class Directory {
public:
    /// Groups and items alike, by FoldName of their names.
    using Objects = std::map<std::string, DirectoryObject, std::less<>>;

    /// Reads the section "directory" of the network file. Other services use `network.Service<Directory>()`.
    explicit Directory(Network& network);

    const Objects& All() const { return m_objects; }

    /// The object or group of this full name; a nickname stays itself. Null when there is none.
    DirectoryObject* Find(std::string_view name);
    /// The same, but a nickname yields its target. Null too when the object is not of the class.
    DirectoryObject* Resolve(std::string_view name, uint16_t objectClass = VEV_CLASS_ANY);
    /// The group that holds an item; a group holds itself.
    DirectoryObject* GroupOf(std::string_view name);
    /// An organization exists while it has a group. Returns its spelling.
    std::optional<std::string> FindOrganization(std::string_view name) const;
    /// Why there is no such name: its organization, its group or the item itself is missing.
    VEV_STATUS WhyMissing(std::string_view name);

    /// Checks the name and its group, but nobody's rights.
    VEV_STATUS Add(DirectoryObject object);
    /// A group goes with everything in it. Lists and nicknames that name the object stay as they are.
    void Remove(std::string_view name);

    /// Whether a list holds a name: itself or, with `indirect`, through patterns, nicknames and other lists.
    bool IsMember(std::string_view name, std::string_view list, bool indirect = true);
    /// Whether a user may change an item or a group: when on the group's AdminList, or that is missing or empty.
    bool IsAdministrator(std::string_view user, std::string_view name);
    bool IsServerAdministrator(std::string_view user, std::string_view server);

    /// The security record that holds for a user: the user's own if it is in force, else the group's, else empty.
    std::span<const uint8_t> SecurityOf(const DirectoryObject& user);

private:
    Objects m_objects;
};

} // namespace lab
