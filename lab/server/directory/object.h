// What the directory keeps for one name. Names are in Latin-1; descriptions and passwords in the PC code page.
#pragma once

#include "orvex/accounts.h"
#include "orvex/attributes.h"

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace lab {

/// Vendor and attribute number.
using AttributeId = std::pair<uint32_t, uint32_t>;

constexpr AttributeId kDescriptionAttribute{0, 1};
constexpr AttributeId kFormerNameAttribute{0, 11};
constexpr AttributeId kListFlagsAttribute{0, 204};
constexpr AttributeId kProfileAttribute{1, 1};

struct Attribute {
    uint16_t type = VEV_ATTR_BINARY;
    std::vector<uint8_t> data; ///< integers are big-endian
    uint32_t created = 0;
    uint32_t modified = 0;
    uint32_t accessed = 0;

    /// With its terminator.
    static Attribute OfText(std::string_view text, uint16_t type = VEV_ATTR_STRING);
    static Attribute OfInteger(uint32_t value);

    size_t ElementSize() const { return type == VEV_ATTR_INTEGER ? sizeof(uint32_t) : 1; }
    size_t Count() const { return data.size() / ElementSize(); }
    /// Up to the first terminator.
    std::string Text() const;
};

/// Seconds since 1970.
uint32_t DirectoryTime();

/// A copy of a group on another server.
struct Shadow {
    std::string server; ///< empty for a free slot
    uint32_t updated = 0;
};

struct DirectoryObject {
    std::string name;
    uint16_t objectClass = VEV_CLASS_ANY;
    uint16_t subtype = 0; ///< a service's or a list's type; a nickname's hash
    std::string description;
    std::string password; ///< of a user or a service
    std::string server;   ///< of a service or a group

    VEV_USER_RECORD account{};        ///< of a user; its subtype and description are not kept here
    std::string target;               ///< of a nickname
    std::vector<std::string> members; ///< of a list: names, lists and patterns, in the order of FoldName
    std::array<Shadow, 2> shadows;    ///< of a group

    std::optional<VEV_PORT> rpcPort;
    std::optional<VEV_PORT> sppPort;
    std::map<uint16_t, std::vector<uint8_t>> records; ///< by record type, without the main record
    std::map<AttributeId, Attribute> attributes;      ///< those that were written

    /// A user who never expires and has an empty profile.
    static DirectoryObject NewUser(std::string name, std::string description);

    /// The written attributes, and those that the directory derives: description, class, subtype and view class.
    std::map<AttributeId, Attribute> AllAttributes() const;
    std::optional<Attribute> FindAttribute(const AttributeId& id) const;
    /// A service's attributes of vendor 1 up to 999 are its records of the same number. After a change to either,
    /// these bring the other into line.
    void MirrorAttribute(const AttributeId& id);
    void MirrorRecord(uint16_t type);
    /// A user's login profile, from its attribute or else its record.
    std::string Profile() const;
    /// Everything but times, in one line.
    std::string Contents() const;
};

} // namespace lab
