// An object's current attribute, and the reading and writing of any attribute's value.
#pragma once

#include "automation/server/attributes/filter.h"
#include "automation/server/attributes/stored_values.h"

namespace ole {

/// Which attribute a member is to work on: the one with this name in the attribute view, else the one with these
/// numbers, else the current one.
struct AttributeChoice {
    ObjectAddress object;
    CViewFilter* view;
    const std::string& name;
    int32_t vendor;
    int32_t number;
};

class CAttribute {
public:
    const std::string& Name() const { return m_name; }
    int32_t VendorId() const { return m_id.vendor; }
    int32_t Number() const { return m_id.attribute; }
    bool Exists() const { return m_exists; }
    const VEV_ATTR_INFO& Info() const { return m_info; }

    /// Makes the chosen attribute the current one. A name that the view lacks changes nothing.
    Status GetAttribute(const AttributeChoice& choice);
    /// The same without asking the directory, unless the current one is meant.
    void Note(const AttributeChoice& choice);
    Status DeleteAttribute(const AttributeChoice& choice);

    // The offsets of the data members count bytes, those of the array members elements.

    // These two give kMoreFollows when the value goes on.
    Status ReadAttributeData(const AttributeChoice& choice, int32_t& count, int32_t& offset, appfw::TextBuffer data);
    Status ReadByteAttributeData(const AttributeChoice& choice, int32_t& count, int32_t& offset,
                                 appfw::TextBuffer digits);
    /// kMoreData when there are further values.
    Status ReadIntegerAttribute(const AttributeChoice& choice, int32_t& value);
    /// `value` stays empty past the last one.
    Status ReadIntegerAttributeArray(const AttributeChoice& choice, int32_t& offset, std::optional<int32_t>& value);

    // A write at offset 0 replaces the value. `type` counts only for an attribute that does not exist yet.
    Status WriteAttributeData(const AttributeChoice& choice, int32_t count, int32_t& offset, const std::string& data,
                              int32_t type);
    Status WriteByteAttributeData(const AttributeChoice& choice, int32_t count, int32_t& offset,
                                  const std::string& digits, int32_t type);
    Status WriteIntegerAttribute(const AttributeChoice& choice, int32_t value);
    Status WriteIntegerAttributeArray(const AttributeChoice& choice, int32_t& offset, int32_t value);

private:
    static constexpr uint32_t kNone = -1;
    static constexpr VEV_ATTR_INFO kAbsent{.type = VEV_ATTR_BOOLEAN};

    Status Identify(const AttributeChoice& choice);
    Status Describe(const ObjectAddress& object);
    Status Select(const AttributeChoice& choice);
    Status SelectForWriting(const AttributeChoice& choice);
    Status Read(const AttributeChoice& choice, int32_t& offset, size_t capacity, ValuePiece& piece);
    Status ReadElement(const AttributeChoice& choice, int32_t& offset, ValuePiece& piece);
    Status WriteBytes(const AttributeChoice& choice, int32_t& offset, std::string_view bytes, uint32_t newType);
    Status Store(const ObjectAddress& object, int32_t& offset, std::string_view bytes, uint32_t type);

    std::string m_name;
    VEV_ATTR_ID m_id{kNone, kNone};
    bool m_exists = false;
    VEV_ATTR_INFO m_info = kAbsent;
};

} // namespace ole
