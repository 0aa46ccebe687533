/*
 * Reads, writes and deletes the values of a directory object's attributes for clients that pick
 * the attribute by name, by numbers or by leaving the choice as it was. Identify settles the
 * identity, and Describe then asks the directory whether the attribute exists and of what type it
 * is. That type fixes the element size for the transfer, so selecting has to come before any
 * offset is converted. A successful write describes the attribute again, which keeps the
 * remembered size and type in step with the directory.
 */
#include "automation/server/attributes/attribute.h"

namespace ole {
namespace {

std::string ToHex(std::string_view bytes)
{
    constexpr char kDigits[] = "0123456789ABCDEF";
    std::string digits;
    // The unsigned type matters: a byte of 0x80 or more taken as a signed char would give a
    // negative index.
    for (const uint8_t byte : bytes)
        digits += {kDigits[byte >> 4], kDigits[byte & 0xF]};
    return digits;
}

/// Anything but a digit counts as 0, and an odd last character not at all.
std::string FromHex(std::string_view digits)
{
    const auto valueAt = [digits](size_t at) { return base::ParseUnsigned(digits.substr(at, 1), 16).value_or(0); };
    std::string bytes;
    // Comparing at + 1 avoids size() - 1, which would wrap for an empty text. "41F" gives the
    // single byte 0x41.
    for (size_t at = 0; at + 1 < digits.size(); at += 2)
        bytes += static_cast<char>(valueAt(at) << 4 | valueAt(at + 1));
    return bytes;
}

/// Clients count the terminator in when they want it stored.
bool CountFits(int32_t count, const std::string& text)
{
    // The sign is tested first, since the cast would turn -1 into a huge size. For a text of 5
    // characters 0 to 6 pass, 6 taking in the terminator.
    return count >= 0 && static_cast<size_t>(count) <= text.size() + 1;
}

bool MeansTheCurrentOne(const AttributeChoice& choice)
{
    // One negative number is enough, because vendor and number identify an attribute only
    // together.
    return choice.name.empty() && (choice.vendor < 0 || choice.number < 0);
}

uint32_t& AsUnsigned(int32_t& offset)
{
    // The signed and unsigned forms of a type may share storage, so the toolkit's new offset lands
    // directly in the caller's variable.
    return reinterpret_cast<uint32_t&>(offset);
}

/// Runs `transfer(int32_t& offset)`, which counts elements, for a client that counts bytes.
template <typename Transfer>
Status AtByte(int32_t& offset, uint32_t type, const Transfer& transfer)
{
    const int32_t elementSize = ElementSize(type);
    // An offset inside an element cannot be expressed to the toolkit. For integers 12 becomes
    // element 3, and if the transfer moves on to 5 the client gets 20 back; 6 is refused.
    if (offset % elementSize != 0)
        return VEV_DV_BAD_ARGUMENT;
    int32_t element = offset / elementSize;
    const Status status = transfer(element);
    offset = element * elementSize;
    return status;
}

} // namespace

Status CAttribute::Identify(const AttributeChoice& choice)
{
    if (choice.name.empty()) {
        // Numbers need no entry in the view; it only supplies the name, which stays empty for an
        // attribute it does not list.
        m_id = {static_cast<uint32_t>(choice.vendor), static_cast<uint32_t>(choice.number)};
        const VEV_AVD_ATTR* entry = choice.view ? choice.view->FindAttributeById(m_id.vendor, m_id.attribute) : nullptr;
        m_name = entry ? base::TextIn(entry->name) : "";
        return VEV_OK;
    }
    const VEV_AVD_ATTR* entry = choice.view ? choice.view->FindAttributeByName(choice.name) : nullptr;
    // Returning before m_id and m_name are assigned keeps the former attribute current.
    if (!entry)
        return VEV_ATTR_NOT_FOUND;
    m_id = {entry->vendor, entry->attribute};
    m_name = choice.name;
    return VEV_OK;
}

Status CAttribute::Describe(const ObjectAddress& object)
{
    const Status status = ReadAttributeInfo(object, m_id, m_info);
    // Every failure counts as absence here, not only a missing attribute, so that no type of an
    // earlier attribute is left in m_info. Select asks again later.
    m_exists = !status;
    if (!m_exists)
        m_info = kAbsent;
    return status;
}

Status CAttribute::GetAttribute(const AttributeChoice& choice)
{
    const Status status = Identify(choice);
    return status ? status : Describe(choice.object);
}

void CAttribute::Note(const AttributeChoice& choice)
{
    // These are copies, taken before Identify overwrites m_id. Choosing the same attribute again
    // keeps its description; another one drops it, since it was never asked for.
    const auto [vendor, number] = m_id;
    if (MeansTheCurrentOne(choice) || Identify(choice) || (m_id.vendor == vendor && m_id.attribute == number))
        return;
    m_exists = false;
    m_info = kAbsent;
}

Status CAttribute::Select(const AttributeChoice& choice)
{
    // An explicit choice is described even if it is already the current one, so its type is fresh.
    if (!MeansTheCurrentOne(choice))
        return GetAttribute(choice);
    // An outage may have kept it from being described.
    return m_exists || m_id.vendor == kNone ? VEV_OK : Describe(choice.object);
}

Status CAttribute::SelectForWriting(const AttributeChoice& choice)
{
    // Nothing has been chosen yet, so there is no attribute to write to.
    if (MeansTheCurrentOne(choice) && m_id.vendor == kNone)
        return VEV_DV_BAD_ARGUMENT;
    if (const Status status = MeansTheCurrentOne(choice) ? VEV_OK : Identify(choice))
        return status;
    // A missing attribute is no error, for the write may create it. m_exists is then false and the
    // callers settle the type themselves.
    const Status status = Describe(choice.object);
    return status == VEV_ATTR_NOT_FOUND ? VEV_OK : status;
}

Status CAttribute::DeleteAttribute(const AttributeChoice& choice)
{
    // An explicit choice must exist, or its error is returned without a request to delete.
    const Status status = MeansTheCurrentOne(choice) ? VEV_OK : GetAttribute(choice);
    return status ? status : VevDeleteSDvAttr(choice.object.session, choice.object.name, choice.object.type, &m_id);
}

Status CAttribute::Read(const AttributeChoice& choice, int32_t& offset, size_t capacity, ValuePiece& piece)
{
    if (const Status status = Select(choice))
        return status;
    // m_info.type may be used only now, as Select may just have replaced it.
    return AtByte(offset, m_info.type, [&](int32_t& element) {
        return ReadPiece(choice.object, m_id, m_info.type, AsUnsigned(element), capacity, piece);
    });
}

Status CAttribute::ReadElement(const AttributeChoice& choice, int32_t& offset, ValuePiece& piece)
{
    if (const Status status = Select(choice))
        return status;
    // Room for exactly one element; the offset already counts elements and needs no conversion.
    return ReadPiece(choice.object, m_id, m_info.type, AsUnsigned(offset), ElementSize(m_info.type), piece);
}

Status CAttribute::ReadAttributeData(const AttributeChoice& choice, int32_t& count, int32_t& offset,
                                     appfw::TextBuffer data)
{
    ValuePiece piece;
    const Status status = Read(choice, offset, data.Capacity(), piece);
    // After a failure the piece is still empty, so the client gets an empty text and a count of 0.
    data.Assign(piece.bytes);
    count = piece.bytes.size();
    return piece.more ? kMoreFollows : status;
}

Status CAttribute::ReadByteAttributeData(const AttributeChoice& choice, int32_t& count, int32_t& offset,
                                         appfw::TextBuffer digits)
{
    ValuePiece piece;
    // One character is held back and each byte takes two: a capacity of 11 allows 5 bytes, of
    // which an integer attribute fills 4. A capacity of 0 asks for no bytes, which ReadPiece
    // refuses.
    const Status status = Read(choice, offset, digits.Capacity() ? (digits.Capacity() - 1) / 2 : 0, piece);
    digits.Assign(ToHex(piece.bytes));
    count = digits.Capacity();
    return piece.more ? kMoreFollows : status;
}

Status CAttribute::ReadIntegerAttribute(const AttributeChoice& choice, int32_t& value)
{
    ValuePiece piece;
    int32_t offset = 0;
    if (const Status status = ReadElement(choice, offset, piece))
        return status;
    // The first element is delivered even when kMoreData is returned.
    value = NumberIn(piece.bytes);
    return piece.more ? kMoreData : VEV_OK;
}

Status CAttribute::ReadIntegerAttributeArray(const AttributeChoice& choice, int32_t& offset,
                                             std::optional<int32_t>& value)
{
    ValuePiece piece;
    const Status status = ReadElement(choice, offset, piece);
    if (!piece.bytes.empty())
        value = NumberIn(piece.bytes);
    return status;
}

Status CAttribute::Store(const ObjectAddress& object, int32_t& offset, std::string_view bytes, uint32_t type)
{
    // Only the piece at offset 0 replaces the value, so a long one can be written in several
    // calls, the first at 0. This is decided before WritePiece moves the offset.
    const uint32_t flags = offset == 0 ? VEV_ATTR_REPLACE : 0;
    const Status status = WritePiece(object, m_id, type, AsUnsigned(offset), bytes, flags);
    // Its status is ignored because the write itself succeeded.
    if (!status)
        Describe(object);
    return status;
}

Status CAttribute::WriteBytes(const AttributeChoice& choice, int32_t& offset, std::string_view bytes, uint32_t newType)
{
    if (const Status status = SelectForWriting(choice))
        return status;
    // An existing attribute keeps its type, whatever the client passed.
    const uint32_t type = m_exists ? m_info.type : newType;
    return AtByte(offset, type, [&](int32_t& element) { return Store(choice.object, element, bytes, type); });
}

Status CAttribute::WriteAttributeData(const AttributeChoice& choice, int32_t count, int32_t& offset,
                                      const std::string& data, int32_t type)
{
    if (!CountFits(count, data))
        return VEV_DV_BAD_ARGUMENT;
    // The view is built from c_str() so that it can reach the terminator: "abc" with a count of 4
    // stores four bytes.
    return WriteBytes(choice, offset, std::string_view(data.c_str(), count), type);
}

Status CAttribute::WriteByteAttributeData(const AttributeChoice& choice, int32_t count, int32_t& offset,
                                          const std::string& digits, int32_t type)
{
    // The count is of digits, not bytes: "4142" stores two bytes with 4 and one byte with 3.
    if (!CountFits(count, digits))
        return VEV_DV_BAD_ARGUMENT;
    // The buffer of a former reading may be longer than its digits.
    return WriteBytes(choice, offset, FromHex(base::TextIn(digits).substr(0, count)), type);
}

Status CAttribute::WriteIntegerAttribute(const AttributeChoice& choice, int32_t value)
{
    // Starting at 0 replaces the whole value, so an array shrinks to this one number.
    int32_t offset = 0;
    return WriteIntegerAttributeArray(choice, offset, value);
}

Status CAttribute::WriteIntegerAttributeArray(const AttributeChoice& choice, int32_t& offset, int32_t value)
{
    if (const Status status = SelectForWriting(choice))
        return status;
    // The integer members are also how clients read and set a Boolean, which is one byte.
    const uint32_t type = m_exists && m_info.type == VEV_ATTR_BOOLEAN ? VEV_ATTR_BOOLEAN : VEV_ATTR_INTEGER;
    // Windows keeps the low byte first, so that is the one a Boolean gets: 1 is stored as 01, 256
    // as 00.
    return Store(choice.object, offset, BytesOf(value).substr(0, ElementSize(type)), type);
}

} // namespace ole
