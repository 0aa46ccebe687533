// The attributes in which the directory keeps what the objects show as properties, read and written whole.
#pragma once

#include "automation/server/directory/lookup.h"
#include "orvex/attributes.h"

namespace ole {

constexpr VEV_ATTR_ID kDescriptionAttribute{0, 1};
constexpr VEV_ATTR_ID kTypeAttribute{0, 6};
constexpr VEV_ATTR_ID kSubtypeAttribute{0, 7};
constexpr VEV_ATTR_ID kViewClassAttribute{0, 8};
constexpr VEV_ATTR_ID kRenameAttribute{0, 11};
constexpr VEV_ATTR_ID kListFlagsAttribute{0, 204};
constexpr VEV_ATTR_ID kListContactAttribute{0, 206};

/// The times stay 0 when the server is too old to tell them.
Status ReadAttributeInfo(const ObjectAddress& object, const VEV_ATTR_ID& id, VEV_ATTR_INFO& info);

constexpr size_t ElementSize(uint32_t valueType)
{
    return valueType == VEV_ATTR_INTEGER ? sizeof(uint32_t) : 1;
}

struct ValuePiece {
    std::string bytes;
    bool more = false;
};

/// As many whole elements as fit in `capacity` bytes. The offset moves on.
Status ReadPiece(const ObjectAddress& object, const VEV_ATTR_ID& id, uint32_t valueType, uint32_t& offset,
                 size_t capacity, ValuePiece& piece);
/// `bytes` must be whole elements. `flags` are the toolkit's.
Status WritePiece(const ObjectAddress& object, const VEV_ATTR_ID& id, uint32_t valueType, uint32_t& offset,
                  std::string_view bytes, uint32_t flags);

/// The first four bytes, in this machine's order; fewer are taken as the low ones.
uint32_t NumberIn(std::string_view bytes);
std::string BytesOf(uint32_t number);

/// These leave the value as it was when they fail.
Status ReadValue(const ObjectAddress& object, const VEV_ATTR_ID& id, std::string& text);
Status ReadValue(const ObjectAddress& object, const VEV_ATTR_ID& id, uint32_t& number);

Status ReplaceValue(const ObjectAddress& object, const VEV_ATTR_ID& id, std::string_view text);
Status ReplaceValue(const ObjectAddress& object, const VEV_ATTR_ID& id, uint32_t number);

} // namespace ole
