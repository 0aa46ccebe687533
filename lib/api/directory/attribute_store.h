// The two places where an object's attributes can live: the attribute service, or a record on an older server.
#pragma once

#include "lib/api/directory/attribute_fields.h"
#include "lib/api/directory/session.h"

#include <map>

namespace api {

struct AttributeOwner {
    VEV_DV_SESS* session;
    uint16_t objectClass;
    Name name;
};

/// The numbers of a read or write, which change only when all of it has succeeded.
struct Transfer {
    uint32_t type;
    uint32_t offset;
    uint32_t count;
    uint32_t flags;
};

struct Scan {
    VEV_ATTR_ID lowest;
    VEV_ATTR_ID highest;
    VEV_ATTR_ID cursor;
    std::span<VEV_ATTR_ID> ids; ///< the room on entry, those found on return
};

/// The procedures of the attribute interface, with long values and scans in several requests.
class AttributeService {
public:
    explicit AttributeService(const AttributeOwner& owner) : m_owner(owner) {}

    Status Read(const VEV_ATTR_ID& id, Transfer& transfer, char* buffer);
    Status Write(const VEV_ATTR_ID& id, Transfer& transfer, const char* buffer);
    /// The interface has no such procedure, so this deletes and writes. When the write fails, the former value is put
    /// back, unless somebody else has stored one; VEV_ATTR_GONE if that fails too. Of two values that are stored at the
    /// same time the later one stands whole.
    Status Replace(const VEV_ATTR_ID& id, Transfer& transfer, const char* buffer);
    Status Delete(const VEV_ATTR_ID& id);
    /// Fills the type, the size and the count.
    Status Describe(const VEV_ATTR_ID& id, VEV_ATTR_INFO& info);
    Status DescribeFully(const VEV_ATTR_ID& id, VEV_ATTR_INFO& info, uint32_t& textSize, Name& text);
    Status List(Scan& scan);

    /// Whether any request has succeeded.
    bool HasAnswered() const { return m_answered; }

private:
    /// Strings are in the server's character set.
    struct StoredValue {
        uint32_t type = VEV_ATTR_NONE;
        std::string bytes;
        bool operator==(const StoredValue&) const = default;
    };

    template <typename Request, typename Answer>
    Status Call(const rpc::Procedure& procedure, const Request& in, const Answer& out, Retry retry = Retry::Once);
    Status ReadStored(const VEV_ATTR_ID& id, Transfer& transfer, char* buffer);
    Status WriteStored(const VEV_ATTR_ID& id, Transfer& transfer, const char* buffer);
    /// The whole value.
    Status Load(const VEV_ATTR_ID& id, StoredValue& value);
    /// A long value takes more than one attempt only while somebody else stores another.
    Status Store(const VEV_ATTR_ID& id, const StoredValue& value, int attempts);

    AttributeOwner m_owner;
    bool m_answered = false;
};

/// The same operations for strings alone, kept in the object's record VEV_RECORD_ATTRIBUTES.
class AttributeRecord {
public:
    explicit AttributeRecord(const AttributeOwner& owner) : m_owner(owner) {}

    Status Read(const VEV_ATTR_ID& id, Transfer& transfer, char* buffer);
    Status Write(const VEV_ATTR_ID& id, Transfer& transfer, const char* buffer);
    Status Replace(const VEV_ATTR_ID& id, Transfer& transfer, const char* buffer)
    {
        return Write(id, transfer, buffer);
    }
    Status Delete(const VEV_ATTR_ID& id);
    Status Describe(const VEV_ATTR_ID& id, VEV_ATTR_INFO& info);
    Status DescribeFully(const VEV_ATTR_ID&, VEV_ATTR_INFO&, uint32_t&, Name&) { return VEV_DV_OLD_SERVER; }
    Status List(Scan& scan);

private:
    Status Load();
    Status Parse(wire::ByteView bytes);
    Status LoadValue(const VEV_ATTR_ID& id, std::string& value);
    Status Save();

    AttributeOwner m_owner;
    std::map<VEV_ATTR_ID, std::string> m_values; ///< in the PC code page
    bool m_stored = false;
};

} // namespace api
