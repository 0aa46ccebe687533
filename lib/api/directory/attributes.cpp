// The attribute exports, and their way round servers that lack the attribute interface.
#include "lib/api/directory/attribute_store.h"
#include "lib/api/directory/groups.h"
#include "orvex/servers.h"

using namespace api;

namespace {

constexpr uint32_t kAttributesRevision = 53000;

bool IsValueType(uint32_t type)
{
    return type >= VEV_ATTR_BOOLEAN && type <= VEV_ATTR_ASN1;
}

Status LocateHomeServer(const AttributeOwner& owner, VEV_PORT& port, uint32_t& revision)
{
    const auto separators = std::ranges::count(owner.name.View(), '@');
    if (separators != 1 && separators != 2)
        return VEV_DV_BAD_NAME;
    const Name group = separators == 1 ? owner.name.View() : ParentOf(owner.name);
    if (const Status status = LocateGroup(owner.session, group, port))
        return status;
    return VevGetSvrLRev(&port, nullptr, nullptr, &revision, nullptr, nullptr, nullptr);
}

/// The session's server does not know attributes. The server of the object's group may, and else they are in a record.
template <typename Operation>
Status RunWithoutLocalService(AttributeOwner owner, const Operation& operation)
{
    VEV_PORT port;
    uint32_t revision = 0;
    if (const Status status = LocateHomeServer(owner, port, revision))
        return status;
    if (revision < kAttributesRevision) {
        AttributeRecord record(owner);
        return operation(record);
    }
    TemporarySession home(owner.session->option);
    if (const Status status = home.StartAt(port))
        return status;
    owner.session = home.Get();
    AttributeService service(owner);
    return operation(service);
}

/// Runs `operation` on whichever store has the object's attributes.
template <typename Operation>
Status OnAttributes(VEV_DV_SESS* session, const char* name, uint16_t objectClass, const Operation& operation)
{
    if (!session || !name)
        return VEV_DV_BAD_ARGUMENT;
    AttributeOwner owner{session, objectClass};
    if (const Status status = TakeName(session, name, owner.name))
        return status;
    return Guarded(
        [&] {
            AttributeService service(owner);
            const Status status = operation(service);
            const bool lacking = status == VEV_NO_SUCH_PROCEDURE && !service.HasAnswered();
            return lacking ? RunWithoutLocalService(owner, operation) : status;
        },
        VEV_DV_NO_MEMORY);
}

} // namespace

VEV_STATUS WINAPI VevGetSDvAttr(VEV_DV_SESS* session, const char* name, uint16_t objectClass, const VEV_ATTR_ID* id,
                                uint32_t* type, uint32_t* offset, uint32_t* count, void* buffer, uint32_t* flags)
{
    if (!id || !type || !offset || !count || !buffer || !flags || !IsValueType(*type))
        return VEV_DV_BAD_ARGUMENT;
    Transfer transfer{*type, *offset, *count, *flags};
    if (const Status status = OnAttributes(session, name, objectClass, [&](auto& store) {
            return store.Read(*id, transfer, static_cast<char*>(buffer));
        }))
        return status;
    *type = transfer.type;
    *offset = transfer.offset;
    *count = transfer.count;
    *flags = transfer.flags;
    return VEV_OK;
}

VEV_STATUS WINAPI VevSetSDvAttr(VEV_DV_SESS* session, const char* name, uint16_t objectClass, const VEV_ATTR_ID* id,
                                uint32_t type, uint32_t* offset, uint32_t count, const void* buffer, uint32_t* flags)
{
    if (!id || !offset || !buffer || !flags || !IsValueType(type))
        return VEV_DV_BAD_ARGUMENT;
    const bool replaces = *flags == VEV_ATTR_REPLACE;
    if (replaces && *offset != 0)
        return VEV_ATTR_BAD_OFFSET;
    Transfer transfer{type, *offset, count, replaces ? 0 : *flags};
    if (const Status status = OnAttributes(session, name, objectClass, [&](auto& store) {
            const auto* bytes = static_cast<const char*>(buffer);
            return replaces ? store.Replace(*id, transfer, bytes) : store.Write(*id, transfer, bytes);
        }))
        return status;
    *offset = transfer.offset;
    *flags = transfer.flags;
    return VEV_OK;
}

VEV_STATUS WINAPI VevDeleteSDvAttr(VEV_DV_SESS* session, const char* name, uint16_t objectClass, const VEV_ATTR_ID* id)
{
    if (!id)
        return VEV_DV_BAD_ARGUMENT;
    return OnAttributes(session, name, objectClass, [&](auto& store) { return store.Delete(*id); });
}

VEV_STATUS WINAPI VevGetSDvAttrInfo(VEV_DV_SESS* session, const char* name, uint16_t objectClass, const VEV_ATTR_ID* id,
                                    uint32_t* type, uint32_t* size, uint32_t* count)
{
    if (!id || !type || !size || !count)
        return VEV_DV_BAD_ARGUMENT;
    VEV_ATTR_INFO info{};
    if (const Status status =
            OnAttributes(session, name, objectClass, [&](auto& store) { return store.Describe(*id, info); }))
        return status;
    *type = info.type;
    *size = info.size;
    *count = info.count;
    return VEV_OK;
}

VEV_STATUS WINAPI VevGetSDvAttrInfo2(VEV_DV_SESS* session, const char* name, uint16_t objectClass,
                                     const VEV_ATTR_ID* id, VEV_ATTR_INFO* info, uint32_t* textSize,
                                     char text[VEV_NAME_SIZE])
{
    if (!id || !info || !textSize || !text)
        return VEV_DV_BAD_ARGUMENT;
    Name remark;
    if (const Status status = OnAttributes(session, name, objectClass, [&](auto& store) {
            return store.DescribeFully(*id, *info, *textSize, remark);
        }))
        return status;
    base::CopyText({text, VEV_NAME_SIZE}, remark);
    return VEV_OK;
}

VEV_STATUS WINAPI VevScanSDvAttr(VEV_DV_SESS* session, const char* name, uint16_t objectClass,
                                 const VEV_ATTR_ID* lowest, const VEV_ATTR_ID* highest, VEV_ATTR_ID* cursor,
                                 uint16_t* count, VEV_ATTR_ID* ids)
{
    if (!lowest || !highest || !cursor || !count || !ids)
        return VEV_DV_BAD_ARGUMENT;
    Scan scan{*lowest, *highest, *cursor, {ids, *count}};
    if (const Status status = OnAttributes(session, name, objectClass, [&](auto& store) { return store.List(scan); }))
        return status;
    *cursor = scan.cursor;
    *count = scan.ids.size();
    return VEV_OK;
}
