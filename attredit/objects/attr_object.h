// One interface to the attributes of a user, list, service, group or organization.
#pragma once

#include "attredit/objects/directory_error.h"
#include "attredit/values/value_type.h"
#include "automation/client/object_driver.h"

#include <memory>
#include <optional>

namespace attredit {

using dirvale::AttributeKey;

/// To the automation objects a negative number means whichever attribute was selected last.
inline bool HasNumbers(const AttributeKey& key)
{
    return key.vendor >= 0 && key.number >= 0;
}

/// Each member drives the one of the same meaning in the kind's automation object, and does nothing else.
class CAttrObject {
public:
    virtual ~CAttrObject() = default;

    /// What kept the directory from saying who administers the object.
    std::optional<DirectoryError> outage;

    virtual void SetName(std::string_view name) = 0;
    virtual std::string GetName() const = 0;
    virtual dirvale::ClassCode GetObjectType() const = 0;
    /// Whether the object is the user who is logged in.
    virtual bool IsOwner() = 0;
    virtual std::string GetErrorString() const = 0;
    virtual int32_t GetErrorCode() const = 0;
    virtual bool IsAdministrator() const = 0;

    // The collections of the attribute view file, and the attributes of the current one.
    virtual bool PositionCollectionAtStart() = 0;
    virtual std::optional<dirvale::ViewEntry> ReadNextCollection() = 0;
    virtual int32_t GetCurrentCollectionKey() const = 0;
    virtual void SetCurrentCollectionKey(int32_t key) = 0;
    virtual std::string GetCurrentCollectionName() const = 0;
    virtual void SetCurrentCollectionName(std::string_view name) = 0;
    virtual bool RenewCollections() = 0;
    virtual bool PositionAttributeAtStart() = 0;
    virtual std::optional<AttributeKey> ReadNextAttribute() = 0;

    // GetAttribute selects the attribute that the others describe. One that is missing is an empty Boolean.
    virtual bool GetAttribute(const AttributeKey& key) = 0;
    virtual bool GetAttributeExists() const = 0;
    virtual std::string GetAttributeName() const = 0;
    virtual int32_t GetAttributeNumber() const = 0;
    virtual ValueType GetAttributeType() const = 0;
    virtual int32_t GetAttributeSize() const = 0;
    virtual int32_t GetAttributeByteSize() const = 0;

    // Values, as in CObjectDriver.
    virtual std::optional<std::string> ReadAttributeData(const AttributeKey& key, int capacity, int32_t& offset) = 0;
    virtual std::optional<std::string> ReadByteAttributeData(const AttributeKey& key, int byteCount,
                                                             int32_t& offset) = 0;
    virtual std::optional<int32_t> ReadIntegerAttribute(const AttributeKey& key) = 0;
    virtual std::optional<int32_t> ReadIntegerAttributeArray(const AttributeKey& key, int32_t& offset) = 0;
    virtual bool WriteAttributeData(const AttributeKey& key, std::string_view text, int32_t count, ValueType type) = 0;
    virtual bool WriteByteAttributeData(const AttributeKey& key, std::string_view digits, ValueType type) = 0;
    virtual bool WriteIntegerAttribute(const AttributeKey& key, int32_t value) = 0;
    virtual bool WriteIntegerAttributeArray(const AttributeKey& key, int32_t& offset, int32_t value) = 0;
    virtual bool DeleteAttribute(const AttributeKey& key) = 0;
};

/// The object for which a typed name or a nickname stands. Throws DirectoryError when there is none.
std::unique_ptr<CAttrObject> CreateAttrObject(const std::string& name);

} // namespace attredit
