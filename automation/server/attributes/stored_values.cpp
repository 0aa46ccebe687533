/*
 * Carries attribute values between the directory and memory. ReadPiece and WritePiece move whole
 * elements at an offset through the toolkit; ReadValue and ReplaceValue build on them for
 * properties that are handled in one go. Errors are passed back as the toolkit's status.
 */
#include "automation/server/attributes/stored_values.h"

#include <algorithm>

namespace ole {
namespace {

/// No property is nearly as long; the limit only keeps a garbled size from exhausting memory.
constexpr size_t kLongestText = 0x10000;

Status ReadStart(const ObjectAddress& object, const VEV_ATTR_ID& id, size_t limit, ValuePiece& piece)
{
    VEV_ATTR_INFO info;
    if (const Status status = ReadAttributeInfo(object, id, info))
        return status;
    uint32_t offset = 0;
    // An empty value is a success that leaves the piece empty, giving "" or 0. It must not reach
    // ReadPiece, which refuses a capacity of 0.
    return info.size ? ReadPiece(object, id, info.type, offset, std::min<size_t>(info.size, limit), piece) : VEV_OK;
}

} // namespace

Status ReadAttributeInfo(const ObjectAddress& object, const VEV_ATTR_ID& id, VEV_ATTR_INFO& info)
{
    NameBuffer remark;
    uint32_t remarkSize = remark.kSize;
    if (!VevGetSDvAttrInfo2(object.session, object.name, object.type, &id, &info, &remarkSize, remark.data()))
        return VEV_OK;
    // The older call fills only type, size and count, so whatever the failed one left in the other
    // fields must go. It is tried after any failure, and its status is the one reported.
    info = {};
    return VevGetSDvAttrInfo(object.session, object.name, object.type, &id, &info.type, &info.size, &info.count);
}

Status ReadPiece(const ObjectAddress& object, const VEV_ATTR_ID& id, uint32_t valueType, uint32_t& offset,
                 size_t capacity, ValuePiece& piece)
{
    const size_t elementSize = ElementSize(valueType);
    // The toolkit counts elements: 10 bytes have room for 2 integers, and the last 2 bytes stay
    // unused.
    uint32_t count = capacity / elementSize, flags = 0;
    if (count == 0)
        return VEV_DV_BAD_ARGUMENT;
    std::string bytes(capacity, '\0');
    const Status status =
        VevGetSDvAttr(object.session, object.name, object.type, &id, &valueType, &offset, &count, bytes.data(), &flags);
    // The count now tells how many elements came, so the buffer is cut to them. After a failure
    // the piece is untouched.
    if (!status)
        piece = {bytes.substr(0, count * elementSize), (flags & VEV_ATTR_MORE) != 0};
    return status;
}

Status WritePiece(const ObjectAddress& object, const VEV_ATTR_ID& id, uint32_t valueType, uint32_t& offset,
                  std::string_view bytes, uint32_t flags)
{
    const size_t elementSize = ElementSize(valueType);
    // Six bytes, for example, are not a whole number of integers.
    if (bytes.size() % elementSize != 0)
        return VEV_DV_BAD_ARGUMENT;
    // An empty view may hold a null pointer, so the toolkit is given an empty text instead.
    return VevSetSDvAttr(object.session, object.name, object.type, &id, valueType, &offset, bytes.size() / elementSize,
                         bytes.empty() ? "" : bytes.data(), &flags);
}

uint32_t NumberIn(std::string_view bytes)
{
    uint32_t number = 0;
    // At most four bytes are copied, and those not supplied stay 0. A Boolean's single byte 01
    // therefore reads as 1.
    bytes.copy(reinterpret_cast<char*>(&number), sizeof number);
    return number;
}

std::string BytesOf(uint32_t number)
{
    return {reinterpret_cast<const char*>(&number), sizeof number};
}

Status ReadValue(const ObjectAddress& object, const VEV_ATTR_ID& id, std::string& text)
{
    ValuePiece piece;
    const Status status = ReadStart(object, id, kLongestText, piece);
    if (!status)
        text = base::TextIn(piece.bytes);
    return status;
}

Status ReadValue(const ObjectAddress& object, const VEV_ATTR_ID& id, uint32_t& number)
{
    ValuePiece piece;
    // The limit admits only the first integer of an array.
    const Status status = ReadStart(object, id, sizeof number, piece);
    if (!status)
        number = NumberIn(piece.bytes);
    return status;
}

Status ReplaceValue(const ObjectAddress& object, const VEV_ATTR_ID& id, std::string_view text)
{
    uint32_t offset = 0;
    // The text goes without a terminator, as only its own characters are counted.
    return WritePiece(object, id, VEV_ATTR_STRING, offset, text, VEV_ATTR_REPLACE);
}

Status ReplaceValue(const ObjectAddress& object, const VEV_ATTR_ID& id, uint32_t number)
{
    uint32_t offset = 0;
    return WritePiece(object, id, VEV_ATTR_INTEGER, offset, BytesOf(number), VEV_ATTR_REPLACE);
}

} // namespace ole
