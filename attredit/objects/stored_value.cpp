#include "attredit/objects/stored_value.h"

#include "attredit/resources/resource.h"
#include "attredit/values/hex_text.h"
#include "platform/appfw/window.h"

namespace attredit {
namespace {

constexpr int kPieceSize = 0x10000;

/// Values of every type travel as bytes, with members that the first automation servers lacked.
auto WithByteMembers(ValueType type, const auto& transfer)
{
    try {
        return transfer();
    } catch (const appfw::COleException& failure) {
        if (failure.Code() != DISP_E_MEMBERNOTFOUND)
            throw DirectoryError(failure.Code(), failure.what());
        throw DirectoryError(failure.Code(), appfw::LoadText(type == kInteger ? IDS_NO_ARRAYS : IDS_OLD_AUTOMATION));
    }
}

bool Write(CAttrObject& object, const AttributeKey& key, const StoredValue& value)
{
    return WithByteMembers(value.type,
                           [&] { return object.WriteByteAttributeData(key, ToHex(value.bytes), value.type); });
}

DirectoryError LossOfValue()
{
    return {VEV_ATTR_GONE, appfw::LoadText(IDS_VALUE_LOST)};
}

} // namespace

DirectoryError ErrorOf(const CAttrObject& object)
{
    return {object.GetErrorCode(), object.GetErrorString()};
}

DirectoryError WriteErrorOf(const CAttrObject& object)
{
    return object.GetErrorCode() == VEV_ATTR_GONE ? LossOfValue() : ErrorOf(object);
}

bool Exists(CAttrObject& object, const AttributeKey& key)
{
    if (object.GetAttribute(key))
        return true;
    if (object.GetErrorCode() != VEV_ATTR_NOT_FOUND)
        throw ErrorOf(object);
    return false;
}

std::optional<StoredValue> ReadValue(CAttrObject& object, const AttributeKey& key)
{
    const appfw::WaitCursor waiting;
    if (!Exists(object, key))
        return std::nullopt;
    StoredValue value{object.GetAttributeType()};
    const size_t size = object.GetAttributeByteSize();
    int32_t offset = 0;
    for (bool more = size > 0 && IsKnown(value.type); more;) {
        const auto digits =
            WithByteMembers(value.type, [&] { return object.ReadByteAttributeData(key, kPieceSize, offset); });
        if (!digits)
            throw ErrorOf(object);
        value.bytes += FromHex(*digits);
        more = object.GetErrorCode() == dirvale::kMoreFollows && !digits->empty();
        if (!more && value.bytes.size() < size)
            throw DirectoryError(0, appfw::LoadText(IDS_VALUE_CUT_SHORT));
    }
    return value;
}

void WriteValue(CAttrObject& object, const AttributeKey& key, const StoredValue& value)
{
    const appfw::WaitCursor waiting;
    const bool exists = Exists(object, key);
    // A write keeps the type of an attribute that exists, and then sees to the former value by itself.
    const bool keepsType = exists && object.GetAttributeType() == value.type;
    const auto former = exists && !keepsType ? ReadValue(object, key) : std::nullopt;
    const bool isFree = !former || object.DeleteAttribute(key) || object.GetErrorCode() == VEV_ATTR_NOT_FOUND;
    if (isFree && Write(object, key, value))
        return;

    const DirectoryError error = WriteErrorOf(object);
    if (keepsType)
        throw error;
    // What is there now may be somebody else's, and stays.
    if (object.GetAttribute(key)) {
        if (former && isFree)
            throw LossOfValue();
        const bool isPart = !former && object.GetAttributeByteSize() < static_cast<int>(value.bytes.size());
        throw isPart ? DirectoryError(error.Code(), appfw::LoadText(IDS_VALUE_IN_PART)) : error;
    }
    if (former && (object.GetErrorCode() != VEV_ATTR_NOT_FOUND || !Write(object, key, *former)))
        throw LossOfValue();
    throw error;
}

void DeleteValue(CAttrObject& object, const AttributeKey& key)
{
    const appfw::WaitCursor waiting;
    if (!object.DeleteAttribute(key) && object.GetErrorCode() != VEV_ATTR_NOT_FOUND)
        throw ErrorOf(object);
}

std::string GetTypeName(ValueType type)
{
    constexpr UINT kNames[] = {IDS_TYPE_BOOLEAN, IDS_TYPE_RAW, IDS_TYPE_STRING, IDS_TYPE_INTEGER, IDS_TYPE_ASN1};
    return IsKnown(type) ? appfw::LoadText(kNames[type - kBoolean]) : "";
}

} // namespace attredit
