#include "modules/dvda/document/dvda_doc.h"

namespace dvda {
namespace {

/// Far beyond any setting: a garbled size must not decide how much memory is taken.
constexpr uint32_t kLargestAttribute = 1 << 24;

size_t ElementSize(uint32_t type)
{
    return type == VEV_ATTR_INTEGER ? sizeof(uint32_t) : 1;
}

} // namespace

Status CZelDVDADoc::ReadAttribute(VEV_ATTR_ID id, uint32_t type, std::string& value)
{
    value.clear();
    const char* const name = GetServiceName().c_str();
    uint32_t storedType = 0, size = 0, count = 0, offset = 0, flags = 0;
    if (const Status status =
            VevGetSDvAttrInfo(GetDvSession(), name, VEV_CLASS_SERVICE, &id, &storedType, &size, &count))
        return modules::IsNothingStored(status) ? VEV_OK : status;
    if (storedType != type && type != VEV_ATTR_BINARY)
        return kWrongValueType;
    if (size > kLargestAttribute)
        return VEV_DV_VALUE_CUT;

    std::string bytes(size, '\0');
    count = size / ElementSize(storedType);
    const Status status = count == 0 ? VEV_OK
                                     : VevGetSDvAttr(GetDvSession(), name, VEV_CLASS_SERVICE, &id, &storedType, &offset,
                                                     &count, bytes.data(), &flags);
    if (status == VEV_OK)
        value = std::move(bytes);
    return status;
}

Status CZelDVDADoc::WriteAttribute(VEV_ATTR_ID id, uint32_t type, std::string_view value)
{
    uint32_t offset = 0, flags = VEV_ATTR_REPLACE;
    return VevSetSDvAttr(GetDvSession(), GetServiceName().c_str(), VEV_CLASS_SERVICE, &id, type, &offset,
                         value.size() / ElementSize(type), value.data(), &flags);
}

Status CZelDVDADoc::DeleteRecord(uint16_t type)
{
    return VevDeleteSDvAssocRecord(GetDvSession(), VEV_CLASS_SERVICE, type, GetServiceName().c_str());
}

Status CZelDVDADoc::WriteRecords(std::span<const Record> records)
{
    std::vector<Record> former;
    for (const Record& record : records) {
        if (record.value.size() > kRecordSize)
            return VEV_DV_RECORD_TOO_LONG;
        if (const Status status = ReadRecord(record.type, former.emplace_back(Record{record.type}).value))
            return status;
    }

    for (size_t index = 0; index < records.size(); ++index) {
        Status status = WriteRecord(records[index].type, records[index].value);
        if (status == VEV_OK)
            continue;
        // The one that failed is put back too: it may have been only its reply that was lost.
        for (const Record& record : std::span(former).first(index + 1)) {
            std::string left;
            const Status undone =
                record.value.empty() ? DeleteRecord(record.type) : WriteRecord(record.type, record.value);
            if (undone && (ReadRecord(record.type, left) || left != record.value))
                status = VEV_ATTR_GONE;
        }
        return status;
    }
    return VEV_OK;
}

} // namespace dvda
