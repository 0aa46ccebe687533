// One interface to the attributes and collections of a directory object, whatever its kind.
#pragma once

#include "automation/client/attribute_view_driver.h"
#include "automation/client/container_driver.h"
#include "automation/client/list_driver.h"
#include "automation/client/nickname_driver.h"
#include "automation/client/service_driver.h"
#include "automation/client/user_driver.h"
#include "platform/appfw/document.h"

namespace dvda {

/// The members mean what those of dirvale::CObjectDriver and of the attribute view's driver do.
class CItemDoc : public appfw::CDocument {
public:
    using AttributeKey = dirvale::AttributeKey;
    using ViewEntry = dirvale::ViewEntry;

    // CItemDocOf answers these three from the object driver. The view driver's own errors are not
    // consulted, so a failed GetFilter or GetAttributesByIds has to be judged by its empty result.
    virtual int32_t GetObjectErrorCode() const = 0;
    virtual std::string GetErrorString() const = 0;
    virtual bool GetIsAnAdministrator() const = 0;

    // The walk over collections keeps its place in the object driver, not in the caller. Two loops
    // over the same document would therefore share one position.
    virtual bool PositionCollectionAtStart() = 0;
    // Key and name are both handed to the same object driver, which holds the current collection.
    // This layer keeps no copy that could fall out of step.
    virtual void SetCurrentCollectionKey(int32_t key) = 0;
    virtual int32_t GetCurrentCollectionKey() const = 0;
    virtual void SetCurrentCollectionName(std::string_view name) = 0;
    virtual std::string GetCurrentCollectionName() const = 0;
    virtual std::optional<ViewEntry> ReadNextCollection() = 0;
    virtual bool RenewCollections() = 0;
    // Takes the filter and the collection as arguments because it is answered by the view driver.
    // Setting the current collection on the object has no effect on it at this level.
    virtual std::optional<AttributeKey> GetAttributesByIds(int16_t index, int32_t filter, int32_t collection) = 0;
    virtual std::optional<ViewEntry> GetFilter(int16_t index) = 0;

    virtual bool PositionAttributeAtStart() = 0;
    virtual std::optional<AttributeKey> ReadNextAttribute() = 0;
    // The true or false says how the call went and carries no data. The six getters that follow
    // take no key, so they can only report what the driver holds at that moment.
    virtual bool GetAttribute(const AttributeKey& key) = 0;
    virtual int32_t GetAttributeByteSize() const = 0;
    virtual bool GetAttributeExists() const = 0;
    virtual std::string GetAttributeName() const = 0;
    virtual int32_t GetAttributeNumber() const = 0;
    virtual int32_t GetAttributeSize() const = 0;
    virtual int32_t GetAttributeType() const = 0;

    // An empty optional is different from an empty string: the first brings no data at all. Test
    // the result before using it.
    virtual std::optional<std::string> ReadAttributeData(const AttributeKey& key, int capacity, int32_t* offset) = 0;
    virtual std::optional<int32_t> ReadIntegerAttribute(const AttributeKey& key) = 0;
    // The length of text and count are passed on side by side without being compared, so the
    // caller has to supply a pair that agrees.
    virtual bool WriteAttributeData(const AttributeKey& key, std::string_view text, int32_t count, int32_t type,
                                    int32_t* offset) = 0;
    virtual bool WriteIntegerAttribute(const AttributeKey& key, int32_t value) = 0;
};

// Turns a driver with plain methods into a CItemDoc, so that callers can hold any kind of object
// through one base pointer. A driver must be default constructible and offer every method called
// below, because the explicit instantiations compile all of them. CGroupDoc and COrganizationDoc
// are one and the same type, so overloads cannot tell them apart.
template <typename Driver>
class CItemDocOf : public CItemDoc {
public:
    /// Bind it to say which object the document is about.
    Driver& Object() { return m_object; }

    int32_t GetObjectErrorCode() const override { return m_object.ObjectErrorCode(); }
    std::string GetErrorString() const override { return m_object.ErrorString(); }
    bool GetIsAnAdministrator() const override { return m_object.IsAnAdministrator(); }

    bool PositionCollectionAtStart() override { return m_object.PositionCollectionAtStart(); }
    void SetCurrentCollectionKey(int32_t key) override { m_object.SetCurrentCollectionKey(key); }
    int32_t GetCurrentCollectionKey() const override { return m_object.CurrentCollectionKey(); }
    void SetCurrentCollectionName(std::string_view name) override { m_object.SetCurrentCollectionName(name); }
    std::string GetCurrentCollectionName() const override { return m_object.CurrentCollectionName(); }
    std::optional<ViewEntry> ReadNextCollection() override { return m_object.ReadNextCollection(); }
    bool RenewCollections() override { return m_object.RenewCollections(); }
    std::optional<AttributeKey> GetAttributesByIds(int16_t index, int32_t filter, int32_t collection) override
    {
        // Goes to m_view, whereas the attribute and collection walks go to m_object. Binding the
        // object through Object() does not touch this driver.
        return m_view.GetAttributesByIds(index, filter, collection);
    }
    std::optional<ViewEntry> GetFilter(int16_t index) override { return m_view.GetFilter(index); }

    bool PositionAttributeAtStart() override { return m_object.PositionAttributeAtStart(); }
    std::optional<AttributeKey> ReadNextAttribute() override { return m_object.ReadNextAttribute(); }
    bool GetAttribute(const AttributeKey& key) override { return m_object.GetAttribute(key); }
    int32_t GetAttributeByteSize() const override { return m_object.AttributeByteSize(); }
    bool GetAttributeExists() const override { return m_object.AttributeExists(); }
    std::string GetAttributeName() const override { return m_object.AttributeName(); }
    int32_t GetAttributeNumber() const override { return m_object.AttributeNumber(); }
    int32_t GetAttributeSize() const override { return m_object.AttributeSize(); }
    int32_t GetAttributeType() const override { return m_object.AttributeType(); }

    std::optional<std::string> ReadAttributeData(const AttributeKey& key, int capacity, int32_t* offset) override
    {
        return m_object.ReadAttributeData(key, capacity, offset);
    }
    std::optional<int32_t> ReadIntegerAttribute(const AttributeKey& key) override
    {
        return m_object.ReadIntegerAttribute(key);
    }
    bool WriteAttributeData(const AttributeKey& key, std::string_view text, int32_t count, int32_t type,
                            int32_t* offset) override
    {
        return m_object.WriteAttributeData(key, text, count, type, offset);
    }
    bool WriteIntegerAttribute(const AttributeKey& key, int32_t value) override
    {
        return m_object.WriteIntegerAttribute(key, value);
    }

private:
    // Held by value, so the reference that Object() gives out is good only as long as the document
    // lives.
    Driver m_object;
    // Serves GetAttributesByIds and GetFilter alone.
    dirvale::CAttrViewDefinitionDriver m_view;
};

using CGroupDoc = CItemDocOf<dirvale::CDirvaleContainerDriver>;
using COrganizationDoc = CGroupDoc;
using CListDoc = CItemDocOf<dirvale::CDirvaleListDriver>;
using CNicknameDoc = CItemDocOf<dirvale::CDirvaleNickNameDriver>;
using CServiceDoc = CItemDocOf<dirvale::CDirvaleServiceDriver>;
using CUserDoc = CItemDocOf<dirvale::CDirvaleUserDriver>;

} // namespace dvda
