// The exports that read and write an object's records.
#include "lib/api/directory/records.h"

using namespace api;

namespace {

/// Null for the kinds that have none.
char* DescriptionOf(VEV_ASSOC_RECORD& record)
{
    switch (record.kind) {
    case VEV_KIND_USER:
        return record.user.description;
    case VEV_KIND_SERVICE:
        return record.service.description;
    case VEV_KIND_LIST:
        return record.list.description;
    default:
        return nullptr;
    }
}

void ConvertMainRecord(const VEV_DV_SESS* session, VEV_ASSOC_RECORD& record)
{
    Convert(session, Conversion::FromPc, DescriptionOf(record));
    if (record.kind == VEV_KIND_NICKNAME)
        Convert(session, Conversion::FromLatin1, record.nickname.target);
}

Status GiveBytes(const wire::Bytes& bytes, uint8_t* buffer, uint16_t* size)
{
    if (!buffer)
        return VEV_OK;
    const size_t capacity = size ? *size : 0;
    std::copy_n(bytes.begin(), std::min(bytes.size(), capacity), buffer);
    GiveValue(bytes.size(), size);
    return bytes.size() <= capacity ? VEV_OK : VEV_DV_VALUE_CUT;
}

} // namespace

VEV_STATUS WINAPI VevGetSDvAssocRecord(VEV_DV_SESS* session, uint16_t type, const char* name, uint16_t objectClass,
                                       VEV_ASSOC_RECORD* record, char* fullName, uint16_t* fullNameSize, void* value,
                                       uint16_t* valueSize)
{
    RecordKey key{objectClass, type};
    if (const Status status = TakeName(session, name, key.name))
        return status;
    StoredRecord stored;
    if (const Status status = ReadRecord(session, key, stored))
        return status;

    const Status nameStatus = GiveName(session, stored.fullName, fullName, fullNameSize);
    Status valueStatus = VEV_OK;
    if (type == VEV_RECORD_MAIN) {
        ConvertMainRecord(session, stored.record);
    } else {
        stored.record.bytes.data = static_cast<uint8_t*>(value);
        valueStatus = GiveBytes(stored.bytes, stored.record.bytes.data, valueSize);
    }
    GiveValue(stored.record, record);
    return valueStatus ? valueStatus : nameStatus;
}

VEV_STATUS WINAPI VevSetSDvAssocRecord(VEV_DV_SESS* session, uint16_t type, const char* name, uint16_t objectClass,
                                       const void* value, uint16_t length)
{
    RecordKey key{objectClass, type};
    if (const Status status = TakeName(session, name, key.name))
        return status;
    return value || !length ? ReplaceRecord(session, key, BytesRecord(value, length)) : VEV_DV_BAD_ARGUMENT;
}

VEV_STATUS WINAPI VevAddSDvAssocRecord(VEV_DV_SESS* session, uint16_t type, const char* name, uint16_t objectClass,
                                       const void* value, uint16_t length)
{
    RecordKey key{objectClass, type};
    if (const Status status = TakeName(session, name, key.name))
        return status;
    return value || !length ? AddRecord(session, key, BytesRecord(value, length)) : VEV_DV_BAD_ARGUMENT;
}

VEV_STATUS WINAPI VevDeleteSDvAssocRecord(VEV_DV_SESS* session, uint16_t objectClass, uint16_t type, const char* name)
{
    RecordKey key{objectClass, type};
    if (const Status status = TakeName(session, name, key.name))
        return status;
    return DeleteRecord(session, key);
}

VEV_STATUS WINAPI VevSetSDvDesc(VEV_DV_SESS* session, const char* name, uint16_t objectClass, const char* description)
{
    RecordKey key{objectClass, VEV_RECORD_MAIN};
    if (const Status status = TakeName(session, name, key.name))
        return status;
    Description text;
    if (const Status status = TakeDescription(session, description, text))
        return status;
    StoredRecord stored;
    if (const Status status = ReadRecord(session, key, stored))
        return status;
    char* field = DescriptionOf(stored.record);
    if (!field)
        return VEV_DV_WRONG_CLASS;
    base::CopyText({field, VEV_DESCRIPTION_SIZE}, text);
    return ReplaceRecord(session, key, stored.record);
}
