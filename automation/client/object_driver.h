// The members that the wrappers of the directory objects share. A wrapper connects when it is made, and belongs to
// the thread that made it. After any call, ObjectErrorCode and ErrorString tell how it went.
#pragma once

#include "automation/interfaces/interfaces.h"
#include "automation/interfaces/values.h"
#include "platform/appfw/automation/dispatch_driver.h"

#include <optional>

namespace dirvale {

/// The length of the buffers through which names come back.
constexpr int kNameCapacity = 64;

/// What a wrapper whose object could not be created reports, so that its idle calls are not taken for success.
constexpr int32_t kNotConnected = -2;
constexpr char kNotConnectedText[] = "The Dirvale automation server is not installed or could not be started.";

/// What a property sheet says of VEV_ATTR_GONE.
constexpr char kSettingsGoneText[] =
    "The settings could not be stored, and the former ones may be gone. Press the window's OK to store them again.";

inline appfw::OutText OutName(std::string& name)
{
    return {name, kNameCapacity};
}

/// What a member filled in, provided that it answered TRUE.
template <typename T>
std::optional<T> ValueIf(bool delivered, T& value)
{
    return delivered ? std::optional(std::move(value)) : std::nullopt;
}

/// An attribute by its name in the attribute view, which wins, or else by its numbers. `{}` is the current one.
struct AttributeKey {
    std::string name;
    int32_t vendor = -1;
    int32_t number = -1;
};

/// A collection or a filter of the attribute view.
struct ViewEntry {
    std::string name;
    int32_t key = 0;
};

template <const appfw::AutomationClass& kClass>
class CStatusDriver : public appfw::CConnector<kClass> {
public:
    int32_t ObjectErrorCode() const { return this->IsConnected() ? this->GetLong("ObjectErrorCode") : kNotConnected; }
    /// Also words the status, for ErrorString.
    void SetObjectErrorCode(int32_t status) { this->Put("ObjectErrorCode", status); }
    std::string ErrorString() const { return this->IsConnected() ? this->GetText("ErrorString") : kNotConnectedText; }
};

/// Calling a member that the object's interface lacks does not compile.
template <const appfw::AutomationClass& kClass>
class CObjectDriver : public CStatusDriver<kClass> {
public:
    bool ActiveObject() const { return this->GetBool("ActiveObject"); }
    int32_t DirectoryType() const { return this->GetLong("DirectoryType"); }
    bool InternationalCharacters() const { return this->GetBool("InternationalCharacters"); }
    void SetInternationalCharacters(bool on) { this->Put("InternationalCharacters", on); }
    bool ObjectExists() const { return this->GetBool("ObjectExists"); }
    bool IsAnAdministrator() const { return this->GetBool("IsAnAdministrator"); }
    void SetIsAnAdministrator(bool is) { this->Put("IsAnAdministrator", is); }
    std::string Description() const { return this->GetText("Description"); }
    void SetDescription(std::string_view text) { this->Put("Description", text); }
    std::string ServerName() const { return this->GetText("ServerName"); }
    int32_t ServerRevision() const { return this->GetLong("ServerRevision"); }
    std::string ServerRevisionString() const { return this->GetText("ServerRevisionString"); }
    int32_t ServerSerialNumber() const { return this->GetLong("ServerSerialNumber"); }

    bool CommitChanges() { return this->Call("CommitChanges"); }
    bool Renew() { return this->Call("Renew"); }
    bool Erase() { return this->Call("Erase"); }

    // The nicknames that point to the object.

    std::string SearchPattern() const { return this->GetText("SearchPattern"); }
    /// An organization, a group, or a pattern of three parts.
    void SetSearchPattern(std::string_view scope) { this->Put("SearchPattern", scope); }
    bool PositionNickNameAtStart() { return this->Call("PositionNickNameAtStart"); }
    std::optional<std::string> ReadNextNickName()
    {
        std::string name;
        const bool read = this->Call("ReadNextNickName", OutName(name));
        return ValueIf(read, name);
    }

    // The current attribute.

    bool GetAttribute(const AttributeKey& key) { return CallOn(key, "GetAttribute"); }
    std::string AttributeName() const { return this->GetText("AttributeName"); }
    int32_t VendorID() const { return this->GetLong("VendorID"); }
    int32_t AttributeNumber() const { return this->GetLong("AttributeNumber"); }
    bool AttributeExists() const { return this->GetBool("AttributeExists"); }
    int32_t AttributeType() const { return this->GetLong("AttributeType"); }
    int32_t AttributeSize() const { return this->GetLong("AttributeSize"); }
    int32_t AttributeByteSize() const { return this->GetLong("AttributeByteSize"); }
    std::string CreateTime() const { return this->GetText("CreateTime"); }
    std::string LastModifiedTime() const { return this->GetText("LastModifiedTime"); }
    std::string LastAccessedTime() const { return this->GetText("LastAccessedTime"); }
    bool DeleteAttribute(const AttributeKey& key) { return CallOn(key, "DeleteAttribute"); }

    // Values. Where an offset is given it is advanced; without one the call starts at the beginning.

    /// At most `capacity` bytes, zeros included. ObjectErrorCode is kMoreFollows when the value goes on.
    std::optional<std::string> ReadAttributeData(const AttributeKey& key, int capacity, int32_t* offset = nullptr)
    {
        appfw::CBstrBuffer buffer(capacity);
        int32_t count = 0, start = 0;
        if (!CallOn(key, "ReadAttributeData", &count, offset ? offset : &start, buffer))
            return std::nullopt;
        return buffer.Bytes(count);
    }

    /// At most `byteCount` bytes, as two hexadecimal digits each.
    std::optional<std::string> ReadByteAttributeData(const AttributeKey& key, int byteCount, int32_t* offset = nullptr)
    {
        appfw::CBstrBuffer buffer(2 * byteCount + 1);
        int32_t count = 0, start = 0;
        if (!CallOn(key, "ReadByteAttributeData", &count, offset ? offset : &start, buffer))
            return std::nullopt;
        return buffer.ToAnsi();
    }

    std::optional<int32_t> ReadIntegerAttribute(const AttributeKey& key)
    {
        int32_t value = 0;
        return ValueIf(CallOn(key, "ReadIntegerAttribute", &value), value);
    }

    std::optional<int32_t> ReadIntegerAttributeArray(const AttributeKey& key, int32_t& offset)
    {
        int32_t value = 0;
        return ValueIf(CallOn(key, "ReadIntegerAttributeArray", &offset, &value), value);
    }

    /// `count` may be one more than the text's length, to store its terminator too. `type` is for a new attribute.
    bool WriteAttributeData(const AttributeKey& key, std::string_view text, int32_t count, int32_t type,
                            int32_t* offset = nullptr)
    {
        return WriteWith("WriteAttributeData", key, text, count, type, offset);
    }

    bool WriteByteAttributeData(const AttributeKey& key, std::string_view digits, int32_t type,
                                int32_t* offset = nullptr)
    {
        return WriteWith("WriteByteAttributeData", key, digits, digits.size(), type, offset);
    }

    bool WriteIntegerAttribute(const AttributeKey& key, int32_t value)
    {
        return CallOn(key, "WriteIntegerAttribute", value);
    }

    bool WriteIntegerAttributeArray(const AttributeKey& key, int32_t& offset, int32_t value)
    {
        return CallOn(key, "WriteIntegerAttributeArray", &offset, value);
    }

    // The collections of attributes that the attribute view defines for this kind of object.

    std::string CurrentCollectionName() const { return this->GetText("CurrentCollectionName"); }
    void SetCurrentCollectionName(std::string_view name) { this->Put("CurrentCollectionName", name); }
    int32_t CurrentCollectionKey() const { return this->GetLong("CurrentCollectionKey"); }
    void SetCurrentCollectionKey(int32_t key) { this->Put("CurrentCollectionKey", key); }
    bool RenewCollections() { return this->Call("RenewCollections"); }
    bool PositionCollectionAtStart() { return this->Call("PositionCollectionAtStart"); }
    bool PositionAttributeAtStart() { return this->Call("PositionAttributeAtStart"); }

    std::optional<ViewEntry> ReadNextCollection()
    {
        ViewEntry collection;
        const bool read = this->Call("ReadNextCollection", OutName(collection.name), &collection.key);
        return ValueIf(read, collection);
    }

    std::optional<AttributeKey> ReadNextAttribute()
    {
        AttributeKey key;
        const bool read = this->Call("ReadNextAttribute", OutName(key.name), &key.vendor, &key.number);
        return ValueIf(read, key);
    }

private:
    using Member = typename appfw::CConnector<kClass>::Member;

    template <typename... Argument>
    bool CallOn(const AttributeKey& key, Member member, Argument&&... arguments)
    {
        return this->Call(member, arguments..., key.name, key.vendor, key.number);
    }

    bool WriteWith(Member member, const AttributeKey& key, std::string_view text, int32_t count, int32_t type,
                   int32_t* offset)
    {
        int32_t start = 0;
        return this->Call(member, count, offset ? offset : &start, text, key.name, key.vendor, key.number, type);
    }
};

} // namespace dirvale
