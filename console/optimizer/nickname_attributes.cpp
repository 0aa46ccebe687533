#include "console/optimizer/nickname_attributes.h"

#include "orvex/attribute_listing.h"
#include "platform/base/strings.h"

namespace optimizer {
namespace {

uint32_t ElementSize(uint32_t type)
{
    return type == VEV_ATTR_INTEGER ? sizeof(uint32_t) : 1;
}

VEV_STATUS ReadValue(Session& session, const char* nickname, Attribute& attribute)
{
    auto& [id, type, bytes] = attribute;
    uint32_t size = 0;
    uint32_t count = 0;
    if (const VEV_STATUS status = VevGetSDvAttrInfo(session, nickname, VEV_CLASS_NICKNAME, &id, &type, &size, &count))
        return status;
    bytes.resize(size);
    count = size / ElementSize(type);
    uint32_t offset = 0;
    uint32_t flags = 0;
    const VEV_STATUS status =
        VevGetSDvAttr(session, nickname, VEV_CLASS_NICKNAME, &id, &type, &offset, &count, bytes.data(), &flags);
    bytes.resize(count * ElementSize(type));
    return status;
}

} // namespace

VEV_STATUS ReadAttributes(Session& session, const char* nickname, Attributes& attributes)
{
    std::vector<VEV_ATTR_ID> ids;
    if (const VEV_STATUS status = orvex::ScanAttributes(session, nickname, VEV_CLASS_NICKNAME, ids))
        return status;
    for (const VEV_ATTR_ID id : ids) {
        Attribute attribute{id};
        if (const VEV_STATUS status = ReadValue(session, nickname, attribute))
            return status;
        attributes.push_back(std::move(attribute));
    }
    return VEV_OK;
}

VEV_STATUS WriteAttribute(Session& session, const char* nickname, const Attribute& attribute)
{
    const auto& [id, type, bytes] = attribute;
    uint32_t offset = 0;
    uint32_t flags = VEV_ATTR_TRUNCATE;
    const VEV_STATUS status = VevSetSDvAttr(session, nickname, VEV_CLASS_NICKNAME, &id, type, &offset,
                                            bytes.size() / ElementSize(type), bytes.data(), &flags);
    return status == VEV_ATTR_RESERVED ? VEV_OK : status;
}

std::string TextOf(const Attribute& attribute)
{
    std::string text;
    for (const char byte : attribute.bytes) {
        if (attribute.type == VEV_ATTR_STRING)
            text += byte ? byte : ' ';
        else
            text += base::Format("%02X", static_cast<uint8_t>(byte));
    }
    return text;
}

} // namespace optimizer
