// The attribute interface. Offsets count elements.
#include "lab/server/directory/sessions.h"

#include <algorithm>

namespace lab {
namespace {

constexpr uint16_t kAttributeInterface = 9004;
constexpr size_t kIdsPerPage = 30;

DirectoryObject& ReadOwner(DirectoryCall& call)
{
    call.RequireModernServer();
    // The name is read in a statement of its own because the order in which arguments are
    // evaluated is not fixed, and the class follows the name in the request.
    const std::string name = call.in.Text();
    return call.Require(name, call.in.U16());
}

AttributeId ReadId(Decoder& in)
{
    return AttributeId{in.U32(), in.U32()};
}

Attribute ReadAddressed(DirectoryCall& call)
{
    const DirectoryObject& owner = ReadOwner(call);
    const auto attribute = owner.FindAttribute(ReadId(call.in));
    if (!attribute)
        Fail(VEV_ATTR_NOT_FOUND);
    return *attribute;
}

/// Users store these themselves, when they log off from Windows 95.
bool HoldsWindowsProfile(const AttributeId& id)
{
    // Ids compare by their first number and then by their second, so this covers 100000 to 199999
    // under 18.
    return id >= AttributeId{18, 100'000} && id < AttributeId{18, 200'000};
}

void RequireChangeable(DirectoryCall& call, const DirectoryObject& owner, const AttributeId& id)
{
    // The owner's right reaches only the profile attributes; a change to any other id takes an
    // administrator, even on one's own object.
    if ((id != kProfileAttribute && !HoldsWindowsProfile(id)) || !call.MayChangeOwn(owner, OwnRight::Profile))
        call.RequireAdministrator(owner);
    // A derived attribute can be found but is not stored among the object's attributes. Of these
    // only the description may be changed, since Write and Delete treat it apart.
    const bool derived = !owner.attributes.contains(id) && owner.FindAttribute(id);
    if (derived && id != kDescriptionAttribute)
        Fail(VEV_ATTR_RESERVED);
}

void Read(DirectoryCall& call)
{
    const Attribute attribute = ReadAddressed(call);
    call.in.U32();
    const uint32_t offset = call.in.U32();
    // An offset equal to the count is allowed and reads nothing.
    if (offset > attribute.Count())
        Fail(VEV_ATTR_BAD_OFFSET);
    // Of 10 elements, a request for 5 from offset 8 gets 2, the next offset 10 and no sign of
    // more. A request for 1 gets the next offset 9 and the flag.
    const uint32_t count = std::min<uint32_t>(call.in.U32(), attribute.Count() - offset);
    const bool more = offset + count < attribute.Count();
    call.out.U32(attribute.type).U32(offset + count).U32(count).U32(more ? VEV_ATTR_MORE : 0);
    call.out.U16(attribute.type).U16(count);
    call.out.Raw(std::span(attribute.data).subspan(offset * attribute.ElementSize(), count * attribute.ElementSize()));
    call.out.U16(0);
}

void Write(DirectoryCall& call)
{
    DirectoryObject& owner = ReadOwner(call);
    const AttributeId id = ReadId(call.in);
    RequireChangeable(call, owner, id);
    Attribute piece{static_cast<uint16_t>(call.in.U32())};
    const uint32_t count = call.in.U32();
    // The request gives type and count twice, and both copies must agree before the count is used
    // to read the data.
    if (call.in.U16() != piece.type || call.in.U16() != count)
        Fail(VEV_DV_BAD_ARGUMENT);
    piece.data = call.in.Raw(count * piece.ElementSize());
    const uint32_t offset = call.in.U32();
    const uint32_t flags = call.in.U32();

    // An existing value keeps its creation time; a new one starts empty with the type of the
    // piece.
    Attribute value = owner.FindAttribute(id).value_or(Attribute{.type = piece.type, .created = DirectoryTime()});
    // A piece may start right after the last element but not beyond it, so no gap can arise.
    if (offset > value.Count())
        Fail(VEV_ATTR_BAD_OFFSET);
    // The type may change only when the piece replaces the whole value.
    if (value.type != piece.type && (offset != 0 || flags != VEV_ATTR_TRUNCATE))
        Fail(VEV_ATTR_WRONG_TYPE);
    const size_t start = offset * piece.ElementSize();
    const size_t end = start + piece.data.size();
    value.type = piece.type;
    // Made large enough before the copy. With 4-byte elements, 2 written at offset 3 fill bytes 12
    // to 20: a value of 40 bytes keeps its length, or is cut to 20 when truncating.
    value.data.resize(flags == VEV_ATTR_TRUNCATE ? end : std::max(end, value.data.size()));
    std::ranges::copy(piece.data, value.data.begin() + start);
    value.modified = value.accessed = DirectoryTime();

    // The description lives in a field of the object, in the PC character set, and not among the
    // stored attributes.
    if (id == kDescriptionAttribute)
        owner.description = Latin1ToPc(value.Text().substr(0, VEV_DESCRIPTION_SIZE - 1));
    else
        owner.attributes[id] = value;
    // Comes after the change, so that it works from the new value.
    owner.MirrorAttribute(id);
    call.out.U32(offset + count).U32(flags).U16(0);
}

void Delete(DirectoryCall& call)
{
    DirectoryObject& owner = ReadOwner(call);
    const AttributeId id = ReadId(call.in);
    RequireChangeable(call, owner, id);
    if (!owner.FindAttribute(id))
        Fail(VEV_ATTR_NOT_FOUND);
    if (id == kDescriptionAttribute)
        owner.description.clear();
    // Erasing an id that is not stored does nothing, which is the case for a description held in
    // its field.
    owner.attributes.erase(id);
    owner.MirrorAttribute(id);
    call.out.U16(0);
}

void Describe(DirectoryCall& call)
{
    const Attribute attribute = ReadAddressed(call);
    call.out.U32(attribute.type).U32(attribute.data.size()).U32(attribute.Count()).U16(0);
}

void DescribeFully(DirectoryCall& call)
{
    const Attribute attribute = ReadAddressed(call);
    call.out.U32(0).U32(attribute.type).U32(attribute.data.size()).U32(attribute.Count());
    call.out.U32(attribute.created).U32(attribute.modified).U32(attribute.accessed).Zeros(sizeof VEV_ATTR_INFO::more);
    call.out.U32(1).Text("").U16(0);
}

/// The cursor is the next id to deliver.
void Scan(DirectoryCall& call)
{
    const auto all = ReadOwner(call).AllAttributes();
    const AttributeId lowest = ReadId(call.in);
    const AttributeId highest = ReadId(call.in);
    const size_t wanted = std::min<size_t>(call.in.U16(), kIdsPerPage);
    // Starts at the cursor, or at the lowest id if the cursor lies before it.
    auto next = all.lower_bound(std::max(lowest, ReadId(call.in)));
    const auto remains = [&] { return next != all.end() && next->first <= highest; };

    Encoder ids;
    uint16_t count = 0;
    for (; count < wanted && remains(); ++count, ++next)
        ids.U32(next->first.first).U32(next->first.second);
    // The zero id says that nothing remains. If 45 ids match and 30 are wanted, the first call
    // returns 30 and the 31st as cursor, and the second returns 15 and zero.
    const AttributeId cursor = remains() ? next->first : AttributeId{};
    call.out.U16(count).U32(cursor.first).U32(cursor.second).U16(count).Raw(ids.Written()).U16(0);
}

struct AttributeProcedures {
    explicit AttributeProcedures(Network& network)
    {
        network.Service<DirectorySessions>().Serve(
            {{41, Read}, {42, Write}, {43, Delete}, {45, Describe}, {46, Scan}, {60, DescribeFully}},
            kAttributeInterface);
    }
};

const ServiceRegistration<AttributeProcedures> kRegistration;

} // namespace
} // namespace lab
