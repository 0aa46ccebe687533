#include "attredit/objects/attr_object.h"

#include "attredit/objects/name_lookup.h"
#include "attredit/resources/resource.h"
#include "automation/client/container_driver.h"
#include "automation/client/list_driver.h"
#include "automation/client/service_driver.h"
#include "automation/client/user_driver.h"
#include "lib/wire/outcome.h"
#include "platform/appfw/window.h"

namespace attredit {
namespace {

using namespace dirvale;

template <ClassCode kType, typename Driver, auto kGetName, auto kSetName>
class Adapter final : public CAttrObject {
public:
    explicit Adapter(std::string_view name)
    {
        SetName(name);
        // While the directory cannot say who administers the object, everybody would seem to have no rights. It goes on
        // answering for an object whose server is down and so tells no revision.
        const int32_t code = m_driver.ObjectErrorCode();
        if (wire::IsOutage(code) && (code > VEV_TRANSPORT_ERROR || m_driver.ServerRevision()))
            throw DirectoryError(code, m_driver.ErrorString());
        // When only a service's own server is down, the directory has said who administers the service.
        const bool isKnown = kType == kService && !m_driver.ServerName().empty();
        if (wire::IsOutage(code) && !isKnown && !m_driver.IsAnAdministrator())
            outage.emplace(code, m_driver.ErrorString());
    }

    void SetName(std::string_view name) override { (m_driver.*kSetName)(name); }
    std::string GetName() const override { return (m_driver.*kGetName)(); }
    ClassCode GetObjectType() const override { return kType; }
    bool IsOwner() override
    {
        if constexpr (kType == kUser)
            return m_driver.GetIsAnOwner();
        else
            return false;
    }
    std::string GetErrorString() const override { return m_driver.ErrorString(); }
    int32_t GetErrorCode() const override { return m_driver.ObjectErrorCode(); }
    bool IsAdministrator() const override { return m_driver.IsAnAdministrator(); }

    bool PositionCollectionAtStart() override { return m_driver.PositionCollectionAtStart(); }
    std::optional<dirvale::ViewEntry> ReadNextCollection() override { return m_driver.ReadNextCollection(); }
    int32_t GetCurrentCollectionKey() const override { return m_driver.CurrentCollectionKey(); }
    void SetCurrentCollectionKey(int32_t key) override { m_driver.SetCurrentCollectionKey(key); }
    std::string GetCurrentCollectionName() const override { return m_driver.CurrentCollectionName(); }
    void SetCurrentCollectionName(std::string_view name) override { m_driver.SetCurrentCollectionName(name); }
    bool RenewCollections() override { return m_driver.RenewCollections(); }
    bool PositionAttributeAtStart() override { return m_driver.PositionAttributeAtStart(); }
    std::optional<AttributeKey> ReadNextAttribute() override { return m_driver.ReadNextAttribute(); }

    bool GetAttribute(const AttributeKey& key) override { return m_driver.GetAttribute(key); }
    bool GetAttributeExists() const override { return m_driver.AttributeExists(); }
    std::string GetAttributeName() const override { return m_driver.AttributeName(); }
    int32_t GetAttributeNumber() const override { return m_driver.AttributeNumber(); }
    ValueType GetAttributeType() const override { return ValueType(m_driver.AttributeType()); }
    int32_t GetAttributeSize() const override { return m_driver.AttributeSize(); }
    int32_t GetAttributeByteSize() const override { return m_driver.AttributeByteSize(); }

    std::optional<std::string> ReadAttributeData(const AttributeKey& key, int capacity, int32_t& offset) override
    {
        return m_driver.ReadAttributeData(key, capacity, &offset);
    }
    std::optional<std::string> ReadByteAttributeData(const AttributeKey& key, int byteCount, int32_t& offset) override
    {
        return m_driver.ReadByteAttributeData(key, byteCount, &offset);
    }
    std::optional<int32_t> ReadIntegerAttribute(const AttributeKey& key) override
    {
        return m_driver.ReadIntegerAttribute(key);
    }
    std::optional<int32_t> ReadIntegerAttributeArray(const AttributeKey& key, int32_t& offset) override
    {
        return m_driver.ReadIntegerAttributeArray(key, offset);
    }
    bool WriteAttributeData(const AttributeKey& key, std::string_view text, int32_t count, ValueType type) override
    {
        return m_driver.WriteAttributeData(key, text, count, type);
    }
    bool WriteByteAttributeData(const AttributeKey& key, std::string_view digits, ValueType type) override
    {
        return m_driver.WriteByteAttributeData(key, digits, type);
    }
    bool WriteIntegerAttribute(const AttributeKey& key, int32_t value) override
    {
        return m_driver.WriteIntegerAttribute(key, value);
    }
    bool WriteIntegerAttributeArray(const AttributeKey& key, int32_t& offset, int32_t value) override
    {
        return m_driver.WriteIntegerAttributeArray(key, offset, value);
    }
    bool DeleteAttribute(const AttributeKey& key) override { return m_driver.DeleteAttribute(key); }

private:
    Driver m_driver;
};

using User = CDirvaleUserDriver;
using List = CDirvaleListDriver;
using Service = CDirvaleServiceDriver;
using Container = CDirvaleContainerDriver;

using CAttrUserObject = Adapter<kUser, User, &User::UserName, &User::SetUserName>;
using CAttrListObject = Adapter<kList, List, &List::ListName, &List::SetListName>;
using CAttrServiceObject = Adapter<kService, Service, &Service::ServiceName, &Service::SetServiceName>;
using CAttrGroupObject = Adapter<kGroup, Container, &Container::ContainerName, &Container::SetContainerName>;
using CAttrOrgObject = Adapter<kOrganization, Container, &Container::ContainerName, &Container::SetContainerName>;

} // namespace

std::unique_ptr<CAttrObject> CreateAttrObject(const std::string& name)
{
    const appfw::WaitCursor waiting;
    const FoundName found = LookUpName(name);
    switch (found.type) {
    case kUser:
        return std::make_unique<CAttrUserObject>(found.name);
    case kList:
        return std::make_unique<CAttrListObject>(found.name);
    case kService:
        return std::make_unique<CAttrServiceObject>(found.name);
    case kGroup:
        return std::make_unique<CAttrGroupObject>(found.name);
    case kOrganization:
        return std::make_unique<CAttrOrgObject>(found.name);
    default:
        throw DirectoryError(0, appfw::SubstituteText(IDS_NOT_AN_OBJECT, name));
    }
}

} // namespace attredit
