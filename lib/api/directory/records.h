// The four procedures on an object's records. Names and texts are in their wire character sets.
#pragma once

#include "lib/api/directory/session.h"

namespace api {

/// The selector of a service's own password.
constexpr uint16_t kServicePassword = 2;

struct RecordKey {
    uint16_t objectClass;
    uint16_t type;
    Name name;
};

/// A record as it was read. `record.bytes.data` is null; the bytes of that kind are in `bytes`.
struct StoredRecord {
    Name fullName;
    VEV_ASSOC_RECORD record{};
    wire::Bytes bytes;
};

/// VEV_BAD_MESSAGE when a type other than the main record holds anything but bytes or nothing.
Status ReadRecord(VEV_DV_SESS* session, const RecordKey& key, StoredRecord& stored);
/// VEV_BAD_MESSAGE when the main record is not of the kind that belongs to the class.
Status ReadMainRecord(VEV_DV_SESS* session, uint16_t objectClass, const Name& name, VEV_ASSOC_RECORD& record);
Status ReplaceRecord(VEV_DV_SESS* session, const RecordKey& key, const VEV_ASSOC_RECORD& record);
/// An object's main record comes with its password, if it has one.
Status AddRecord(VEV_DV_SESS* session, const RecordKey& key, const VEV_ASSOC_RECORD& record,
                 const Password& password = {});
Status DeleteRecord(VEV_DV_SESS* session, const RecordKey& key);
/// `selector` is VEV_LOGIN_PASSWORD or kServicePassword.
Status VerifyPassword(VEV_DV_SESS* session, const Name& object, const Password& clear, uint16_t selector);

/// A record that refers to the caller's bytes.
VEV_ASSOC_RECORD BytesRecord(const void* bytes, uint16_t count);

/// Reads a reply's record that must be a page of names; a record of no kind is an empty page.
void ReadNamePage(wire::Reader& reader, VEV_ASSOC_RECORD& record);

} // namespace api
