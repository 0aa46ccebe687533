// Reading, replacing, deleting and adding records, and so objects; renaming them.
#include "lab/server/directory/sessions.h"

#include <algorithm>

namespace lab {
namespace {

struct RecordAddress {
    uint16_t objectClass;
    uint16_t type;
    std::string name;

    explicit RecordAddress(Decoder& in) : objectClass(in.U16()), type(in.U16()), name(in.Text()) {}
    bool IsMain() const { return type == VEV_RECORD_MAIN; }
};

void Fill(auto& field, Decoder& in)
{
    std::ranges::copy(in.Raw(sizeof field), field);
}

void ReadAccount(Decoder& in, VEV_USER_RECORD& account)
{
    account.reserved1 = in.U16();
    for (VEV_PORT& port : account.ports)
        port = in.Port();
    Fill(account.reserved2, in);
    account.lastLogin = in.U32();
    account.hasSecurity = in.U16();
    Fill(account.expiration, in);
    Fill(account.reserved3, in);
    account.loginDisabled = in.U16();
    account.lastPasswordChange = in.U32();
    account.mustChangePassword = in.U16();
    Fill(account.laterExpiration, in);
}

void WriteAccount(Encoder& out, const VEV_USER_RECORD& account)
{
    out.U16(account.reserved1);
    for (const VEV_PORT& port : account.ports)
        out.Port(port);
    out.Raw(account.reserved2).U32(account.lastLogin).U16(account.hasSecurity);
    out.Raw(std::string_view(account.expiration, VEV_SHORT_DATE_SIZE)).Raw(account.reserved3);
    out.U16(account.loginDisabled).U32(account.lastPasswordChange).U16(account.mustChangePassword);
    out.Raw(std::string_view(account.laterExpiration, VEV_SHORT_DATE_SIZE));
}

/// Groups have a procedure of their own. For the other classes, the record's kind is the class.
void ReadMainRecord(Decoder& in, DirectoryObject& object)
{
    const uint16_t kind = in.U16();
    if (kind != object.objectClass || kind < VEV_KIND_USER || kind > VEV_KIND_NICKNAME)
        Fail(VEV_DV_WRONG_CLASS);
    object.subtype = in.U16();
    (kind == VEV_KIND_NICKNAME ? object.target : object.description) = in.Text();
    if (kind == VEV_KIND_USER)
        ReadAccount(in, object.account);
    if (kind == VEV_KIND_SERVICE) {
        in.U16();
        in.Port();
        object.server = in.Text();
    }
}

void WriteGroupRecord(DirectoryCall& call, const DirectoryObject& group)
{
    // Clients take an old server's description for a network number.
    call.out.U16(VEV_KIND_GROUP).Text(call.server.revision < kAttributesRevision ? "" : group.description);
    std::vector servers{group.server, group.shadows[0].server, group.shadows[1].server};
    std::erase(servers, "");
    call.out.U16(servers.size());
    for (const std::string& server : servers)
        call.out.Text(server);
}

void WriteMainRecord(DirectoryCall& call, const DirectoryObject& object)
{
    if (object.objectClass == VEV_CLASS_GROUP)
        return WriteGroupRecord(call, object);
    call.out.U16(object.objectClass).U16(object.subtype);
    call.out.Text(object.objectClass == VEV_CLASS_NICKNAME ? object.target : object.description);
    if (object.objectClass == VEV_CLASS_USER)
        WriteAccount(call.out, object.account);
    if (object.objectClass == VEV_CLASS_SERVICE)
        call.out.U16(0).Port(object.rpcPort.value_or(VEV_PORT{})).Text(object.server);
}

Bytes ReadBytesRecord(Decoder& in)
{
    if (in.U16() != VEV_KIND_BYTES)
        Fail(VEV_DV_WRONG_CLASS);
    return in.Raw(in.U16());
}

Bytes& RequireRecord(DirectoryObject& object, uint16_t type)
{
    const auto record = object.records.find(type);
    if (record == object.records.end())
        Fail(VEV_DV_NOT_FOUND);
    return record->second;
}

DirectoryObject& RequireChangeable(DirectoryCall& call, const RecordAddress& address)
{
    DirectoryObject& object = call.Require(address.name, address.objectClass);
    if (address.type != VEV_RECORD_PROFILE || !call.MayChangeOwn(object, OwnRight::Profile))
        call.RequireAdministrator(object);
    return object;
}

void AddObject(DirectoryCall& call, const DirectoryObject& object)
{
    if (call.directory.GroupOf(object.name))
        call.RequireAdministrator(object);
    if (const VEV_STATUS status = call.directory.Add(object))
        Fail(status);
}

void Read(DirectoryCall& call)
{
    const RecordAddress address(call.in);
    DirectoryObject& object = call.Require(address.name, address.objectClass);
    call.out.Text(object.name);
    if (address.IsMain())
        return WriteMainRecord(call, object);
    const Bytes& bytes = RequireRecord(object, address.type);
    call.out.U16(VEV_KIND_BYTES).U16(bytes.size()).Raw(bytes);
}

void Replace(DirectoryCall& call)
{
    const RecordAddress address(call.in);
    DirectoryObject& object = RequireChangeable(call, address);
    DirectoryObject changed = object;
    if (address.IsMain())
        ReadMainRecord(call.in, changed);
    else
        RequireRecord(changed, address.type) = ReadBytesRecord(call.in);
    object = changed;
    object.MirrorRecord(address.type);
}

void Delete(DirectoryCall& call)
{
    const RecordAddress address(call.in);
    DirectoryObject& object = RequireChangeable(call, address);
    if (address.IsMain() && object.objectClass == VEV_CLASS_GROUP)
        Fail(VEV_DV_WRONG_CLASS);
    if (address.IsMain())
        return call.directory.Remove(object.name);
    if (!object.records.erase(address.type))
        Fail(VEV_DV_NOT_FOUND);
    object.MirrorRecord(address.type);
}

void Add(DirectoryCall& call)
{
    const RecordAddress address(call.in);
    const std::string password = call.in.Text();
    if (address.IsMain()) {
        DirectoryObject object{
            .name = call.Complete(address.name), .objectClass = address.objectClass, .password = password};
        ReadMainRecord(call.in, object);
        if (object.objectClass == VEV_CLASS_NICKNAME) {
            // A nickname of a nickname points to that one, not past it.
            const DirectoryObject* target = call.directory.Find(call.Complete(object.target));
            object.target = (target ? *target : call.Require(object.target)).name;
        }
        AddObject(call, object);
    } else {
        DirectoryObject& object = RequireChangeable(call, address);
        if (!object.records.emplace(address.type, ReadBytesRecord(call.in)).second)
            Fail(VEV_DV_EXISTS);
        object.MirrorRecord(address.type);
    }
}

/// A version byte, the outcome, the time and the former name.
Attribute RenameStatus(const std::string& formerName)
{
    const uint32_t now = DirectoryTime();
    return {VEV_ATTR_BINARY, Encoder().U8(1).U32(0).U32(now).Raw(formerName).U8(0).Written(), now, now, now};
}

void Rename(DirectoryCall& call)
{
    const uint16_t objectClass = call.in.U16();
    const DirectoryObject& object = call.Require(call.in.Text(), objectClass);
    if (object.objectClass == VEV_CLASS_GROUP)
        Fail(VEV_DV_WRONG_CLASS);
    call.RequireAdministrator(object);
    DirectoryObject renamed = object;
    renamed.name = call.Complete(call.in.Text());
    renamed.attributes[kFormerNameAttribute] = RenameStatus(object.name);
    AddObject(call, renamed);
    call.directory.Remove(object.name);
}

struct RecordProcedures {
    explicit RecordProcedures(Network& network)
    {
        network.Service<DirectorySessions>().Serve({{0, Read}, {1, Replace}, {2, Delete}, {3, Add}, {29, Rename}});
    }
};

const ServiceRegistration<RecordProcedures> kRegistration;

} // namespace
} // namespace lab
