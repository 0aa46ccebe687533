#include "lab/server/directory/object.h"

#include "lab/server/directory/names.h"
#include "lab/shared/hex.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <ctime>

namespace lab {
namespace {

constexpr AttributeId kClassAttribute{0, 6};
constexpr AttributeId kSubtypeAttribute{0, 7};
constexpr AttributeId kViewClassAttribute{0, 8};
/// Answered when asked for, but not listed.
constexpr AttributeId kServerAttribute{0, 13};

std::string UpToTerminator(const std::vector<uint8_t>& bytes)
{
    return {bytes.begin(), std::ranges::find(bytes, 0)};
}

std::optional<Attribute> Derive(const DirectoryObject& object, const AttributeId& id)
{
    // The numbers under which attribute view definitions know the classes.
    constexpr uint32_t kViewClasses[] = {0, 0, 4, 1, 5, 7};
    if (id == kDescriptionAttribute && !object.description.empty())
        return Attribute::OfText(PcToLatin1(object.description));
    if (id == kClassAttribute)
        return Attribute::OfInteger(object.objectClass);
    if (id == kSubtypeAttribute)
        return Attribute::OfInteger(object.objectClass == VEV_CLASS_NICKNAME ? 0 : object.subtype);
    if (id == kViewClassAttribute)
        return Attribute::OfInteger(kViewClasses[object.objectClass]);
    if (id == kServerAttribute && !object.server.empty())
        return Attribute::OfText(object.server);
    return std::nullopt;
}

constexpr uint32_t kRecordVendor = 1;

bool IsAlsoRecord(const DirectoryObject& object, const AttributeId& id)
{
    constexpr uint32_t kLastRecord = 999;
    return object.objectClass == VEV_CLASS_SERVICE && id.first == kRecordVendor && id.second != VEV_RECORD_MAIN &&
           id.second <= kLastRecord && id.second != VEV_RECORD_ATTRIBUTES;
}

} // namespace

Attribute Attribute::OfText(std::string_view text, uint16_t type)
{
    Attribute attribute{type, {text.begin(), text.end()}};
    attribute.data.push_back(0);
    return attribute;
}

Attribute Attribute::OfInteger(uint32_t value)
{
    Attribute attribute{VEV_ATTR_INTEGER};
    for (const int shift : {24, 16, 8, 0})
        attribute.data.push_back(static_cast<uint8_t>(value >> shift));
    return attribute;
}

std::string Attribute::Text() const
{
    return UpToTerminator(data);
}

uint32_t DirectoryTime()
{
    return static_cast<uint32_t>(std::time(nullptr));
}

DirectoryObject DirectoryObject::NewUser(std::string name, std::string description)
{
    DirectoryObject user{.name = std::move(name), .objectClass = VEV_CLASS_USER, .description = std::move(description)};
    std::ranges::fill(user.account.expiration, '0');
    std::ranges::fill(user.account.laterExpiration, '0');
    user.account.lastPasswordChange = DirectoryTime();
    user.records[VEV_RECORD_PROFILE] = {0};
    return user;
}

std::map<AttributeId, Attribute> DirectoryObject::AllAttributes() const
{
    auto all = attributes;
    for (const AttributeId& id : {kDescriptionAttribute, kClassAttribute, kSubtypeAttribute, kViewClassAttribute}) {
        if (const auto derived = Derive(*this, id))
            all.emplace(id, *derived);
    }
    return all;
}

std::optional<Attribute> DirectoryObject::FindAttribute(const AttributeId& id) const
{
    const auto written = attributes.find(id);
    return written != attributes.end() ? written->second : Derive(*this, id);
}

void DirectoryObject::MirrorAttribute(const AttributeId& id)
{
    if (!IsAlsoRecord(*this, id))
        return;
    if (const auto attribute = attributes.find(id); attribute != attributes.end())
        records[id.second] = attribute->second.data;
    else
        records.erase(id.second);
}

void DirectoryObject::MirrorRecord(uint16_t type)
{
    const AttributeId id{kRecordVendor, type};
    if (!IsAlsoRecord(*this, id))
        return;
    if (const auto record = records.find(type); record != records.end())
        attributes[id].data = record->second;
    else
        attributes.erase(id);
}

std::string DirectoryObject::Profile() const
{
    if (const auto attribute = FindAttribute(kProfileAttribute))
        return attribute->Text();
    const auto record = records.find(VEV_RECORD_PROFILE);
    return record == records.end() ? "" : UpToTerminator(record->second);
}

std::string DirectoryObject::Contents() const
{
    std::string line = base::Format("%s class %u type %u: '%s' password '%s' server '%s' target '%s' members '%s'",
                                    name.c_str(), objectClass, subtype, description.c_str(), password.c_str(),
                                    server.c_str(), target.c_str(), base::Join(members, ", ").c_str());
    line += base::Format(" account %.6s %.6s %u %u %u", account.expiration, account.laterExpiration,
                         account.loginDisabled, account.mustChangePassword, account.hasSecurity);
    for (const Shadow& shadow : shadows)
        line += " shadow '" + shadow.server + '\'';
    for (const auto& port : {rpcPort, sppPort})
        line += " port " + (port ? ToHex(port->bytes) : "none");
    for (const auto& [type, bytes] : records)
        line += base::Format(" record %u ", type) + ToHex(bytes);
    for (const auto& [id, attribute] : attributes) {
        // A former name is kept with the time of the change.
        if (id != kFormerNameAttribute)
            line += base::Format(" attribute %u:%u ", id.first, id.second) + ToHex(attribute.data);
    }
    return line;
}

} // namespace lab
