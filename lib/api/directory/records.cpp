#include "lib/api/directory/records.h"

namespace api {
namespace {

constexpr rpc::Procedure kReadRecord{kDirectory, 0, 75_ticks};
constexpr rpc::Procedure kReplaceRecord{kDirectory, 1, 75_ticks};
constexpr rpc::Procedure kDeleteRecord{kDirectory, 2, 150_ticks};
constexpr rpc::Procedure kAddRecord{kDirectory, 3, 75_ticks};

void UserFields(auto& io, auto& user)
{
    io(user.subtype, user.description, user.reserved1, user.ports, user.reserved2, user.lastLogin, user.hasSecurity,
       wire::Raw(user.expiration, sizeof user.expiration), user.reserved3, user.loginDisabled, user.lastPasswordChange,
       user.mustChangePassword, wire::Raw(user.laterExpiration, sizeof user.laterExpiration));
}

void MainRecordFields(auto& io, auto& record)
{
    switch (record.kind) {
    case VEV_KIND_NONE:
        break;
    case VEV_KIND_USER:
        UserFields(io, record.user);
        break;
    case VEV_KIND_SERVICE:
        io(record.service.type, record.service.description, record.service.reserved, record.service.port,
           record.service.server);
        break;
    case VEV_KIND_LIST:
        io(record.list.type, record.list.description);
        break;
    case VEV_KIND_NICKNAME:
        io(record.nickname.hash, record.nickname.target);
        break;
    case VEV_KIND_GROUP:
        io(record.group.description, wire::CountedArray(record.group.serverCount, record.group.servers));
        break;
    default:
        io.Fail();
    }
}

struct OutgoingRecord {
    const VEV_ASSOC_RECORD& record;

    void WriteTo(wire::Writer& writer) const
    {
        writer(record.kind);
        if (record.kind == VEV_KIND_BYTES)
            writer(record.bytes.count, wire::Raw(record.bytes.data, record.bytes.count));
        else
            MainRecordFields(writer, record);
    }
};

void ReadBody(wire::Reader& reader, uint16_t type, StoredRecord& stored)
{
    VEV_ASSOC_RECORD& record = stored.record;
    reader(record.kind);
    if (type == VEV_RECORD_MAIN)
        MainRecordFields(reader, record);
    else if (record.kind == VEV_KIND_BYTES)
        reader(wire::List(stored.bytes));
    else if (record.kind != VEV_KIND_NONE)
        reader.Fail();
    if (type != VEV_RECORD_MAIN)
        record.bytes.count = stored.bytes.size();
}

/// VEV_OK when the record that is there is the one that was sent, and not one that somebody else has added.
Status ProveOwn(VEV_DV_SESS* session, const RecordKey& key, const VEV_ASSOC_RECORD& sent, const Password& password)
{
    const auto check = [](bool isSame) { return isSame ? VEV_OK : VEV_DV_EXISTS; };
    StoredRecord stored;
    if (const Status status = ReadRecord(session, key, stored))
        return status;
    switch (sent.kind) {
    case VEV_KIND_USER:
        return VerifyPassword(session, key.name, password, VEV_LOGIN_PASSWORD);
    case VEV_KIND_SERVICE:
        return VerifyPassword(session, key.name, password, kServicePassword);
    case VEV_KIND_LIST:
        return check(base::TextIn(stored.record.list.description) == base::TextIn(sent.list.description));
    case VEV_KIND_NICKNAME:
        // The directory spells the target its own way.
        return check(stored.record.nickname.hash == sent.nickname.hash);
    default:
        return check(std::ranges::equal(stored.bytes, std::span(sent.bytes.data, sent.bytes.count)));
    }
}

} // namespace

void Fields(wire::Writer& writer, const RecordKey& key)
{
    writer(key.objectClass, key.type, key.name);
}

Status ReadRecord(VEV_DV_SESS* session, const RecordKey& key, StoredRecord& stored)
{
    const auto body = [&](wire::Reader& reader) { ReadBody(reader, key.type, stored); };
    return CallDirectory(session, kReadRecord, rpc::In(key), rpc::Out(stored.fullName, body));
}

Status ReadMainRecord(VEV_DV_SESS* session, uint16_t objectClass, const Name& name, VEV_ASSOC_RECORD& record)
{
    StoredRecord stored;
    if (const Status status = ReadRecord(session, {objectClass, VEV_RECORD_MAIN, name}, stored))
        return status;
    // Apart from a group's, the kind of a main record has the number of its class.
    const uint16_t expectedKind = objectClass == VEV_CLASS_GROUP ? VEV_KIND_GROUP : objectClass;
    if (objectClass != VEV_CLASS_ANY && stored.record.kind != expectedKind)
        return VEV_BAD_MESSAGE;
    record = stored.record;
    return VEV_OK;
}

Status ReplaceRecord(VEV_DV_SESS* session, const RecordKey& key, const VEV_ASSOC_RECORD& record)
{
    return CallDirectory(session, kReplaceRecord, rpc::In(key, OutgoingRecord{record}));
}

Status AddRecord(VEV_DV_SESS* session, const RecordKey& key, const VEV_ASSOC_RECORD& record, const Password& password)
{
    // Our own request may only have made a record that is missing now and is there afterwards. A name can also be taken
    // by an object of another class, which leaves the record missing.
    StoredRecord existing;
    const Status before = ReadRecord(session, key, existing);
    Status proof = VEV_DV_EXISTS;
    const auto isMade = [&](Status refusal) {
        if (before == VEV_DV_NOT_FOUND && (refusal == VEV_DV_EXISTS || wire::IsOutage(refusal)))
            proof = ProveOwn(session, key, record, password);
        else if (before)
            proof = before;
        return proof == VEV_OK;
    };
    const Status status = ChangeDirectory(session, kAddRecord, rpc::In(key, password, OutgoingRecord{record}), isMade);
    // Without a proof it may be ours, and a caller who heard that it exists would leave it for somebody else's.
    return status == VEV_DV_EXISTS && wire::IsOutage(proof) ? VEV_TIMED_OUT : status;
}

Status DeleteRecord(VEV_DV_SESS* session, const RecordKey& key)
{
    return ChangeDirectory(session, kDeleteRecord, rpc::In(key), MadeIf(VEV_DV_NOT_FOUND));
}

VEV_ASSOC_RECORD BytesRecord(const void* bytes, uint16_t count)
{
    return {.kind = VEV_KIND_BYTES, .bytes = {count, static_cast<uint8_t*>(const_cast<void*>(bytes))}};
}

void ReadNamePage(wire::Reader& reader, VEV_ASSOC_RECORD& record)
{
    constexpr uint16_t kFewNames = 10;
    reader(record.kind);
    record.page.count = 0;
    if (record.kind == VEV_KIND_NAMES || record.kind == VEV_KIND_FEW_NAMES)
        reader(wire::CountedArray(record.page.count, record.page.names));
    else if (record.kind != VEV_KIND_NONE)
        reader.Fail();
    if (record.kind == VEV_KIND_FEW_NAMES && record.page.count > kFewNames)
        reader.Fail();
}

} // namespace api
