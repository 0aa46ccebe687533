#include "modules/dvda/document/inclusion_change_file.h"

#include "orvex/attributes.h"
#include "platform/base/files.h"
#include "platform/base/scope_exit.h"

#include <windows.h>

namespace dvda {
namespace {

constexpr uint32_t kBlockSize = 10240;
/// The flags of an entry, and the operation of a value, that the service is to hold from now on.
constexpr uint32_t kIncluded = 6;

} // namespace

Status CInclusionChangeFile::Submit(Operation operation)
{
    if (!m_session)
        return kNoSession;
    if (m_path.empty())
        return VEV_OK;
    const auto content = base::ReadWholeFile(m_path);
    if (!content || content->empty())
        return content ? kEmptyFile : kNotOpened;
    const InclusionNames names = ParseInclusionNames(*content);
    m_line = names.badLine;
    if (m_line != 0)
        return kBadLine;

    char path[MAX_PATH];
    if (!GetTempFileNameA(base::TempFolder().c_str(), "Cng", 0, path))
        return VEV_DA_CANNOT_OPEN;
    const base::ScopeExit remove([&] { DeleteFileA(path); });
    const Status status = WriteChangeFile(path, names.entries, operation);
    return status ? status : VevPutDaCngFile(m_session, path, 0, 1, 0, operation == Operation::Modify);
}

Status CInclusionChangeFile::WriteChangeFile(const char* path, const std::vector<Inclusion>& entries,
                                             Operation operation)
{
    VEV_DA_CNG_FILE file{};
    if (const Status status = VevInitDaCngFile(&file, VEV_CHARSET_PC, path, 0, 1, 0))
        return status;
    const base::ScopeExit close([&] { VevCloseDaCngFile(&file); });
    for (const Inclusion& entry : entries) {
        if (!PutEntry(file, entry, operation))
            return kBadLine;
    }
    return VEV_OK;
}

bool CInclusionChangeFile::PutEntry(VEV_DA_CNG_FILE& file, const Inclusion& entry, Operation operation)
{
    m_line = entry.line;
    const uint32_t flags = operation == Operation::Delete ? VEV_DA_ENTRY_DELETED : kIncluded;
    std::vector<uint32_t> block(kBlockSize / sizeof(uint32_t));
    uint32_t size = kBlockSize, offset = 0;
    if (VevInitDaAttrBlock(&file, block.data(), &size) != VEV_OK ||
        VevPutDaCngEntry(&file, entry.label.c_str(), 0, 1, 0, flags, 0, &offset) != VEV_OK)
        return false;

    for (const InclusionValue& value : entry.values) {
        m_line = value.line;
        if (VevPutDaAttrEntry(&file, block.data(), value.vendor, value.attribute, VEV_ATTR_STRING, kIncluded,
                              value.text.size() + 1, value.text.c_str()) != VEV_OK)
            return false;
    }
    return VevPutDaAttrBlock(&file, "", offset, block.data()) == VEV_OK;
}

} // namespace dvda
