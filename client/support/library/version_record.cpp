#include "client/support/library/version_record.h"

#include "platform/base/library.h"
#include "platform/base/strings.h"

namespace support {

VersionRecord::VersionRecord(HMODULE module)
{
    const std::string path = base::ModulePath(module);
    m_data.resize(GetFileVersionInfoSizeA(path.c_str(), nullptr));
    if (m_data.empty() || !GetFileVersionInfoA(path.c_str(), 0, m_data.size(), m_data.data()))
        m_data.clear();
}

const void* VersionRecord::Find(const char* path, UINT& length) const
{
    void* value = nullptr;
    return !m_data.empty() && VerQueryValueA(m_data.data(), path, &value, &length) ? value : nullptr;
}

template <typename Record>
const Record* VersionRecord::FindRecord(const char* path) const
{
    UINT size = 0;
    const void* record = Find(path, size);
    return size >= sizeof(Record) ? static_cast<const Record*>(record) : nullptr;
}

const VersionRecord::Translation* VersionRecord::FirstTranslation() const
{
    return FindRecord<Translation>("\\VarFileInfo\\Translation");
}

std::string VersionRecord::Text(const char* name) const
{
    const Translation* translation = FirstTranslation();
    if (!translation)
        return "";
    const std::string table =
        base::Format("\\StringFileInfo\\%04X%04X\\", translation->language, translation->codePage);
    UINT length = 0;
    const auto* text = static_cast<const char*>(Find((table + name).c_str(), length));
    return text ? std::string(base::TextIn({text, length})) : "";
}

std::string VersionRecord::Language() const
{
    char name[64] = "";
    if (const Translation* translation = FirstTranslation())
        VerLanguageNameA(translation->language, name, sizeof name);
    return name;
}

std::string VersionRecord::BuildLine() const
{
    const auto* fixed = FindRecord<VS_FIXEDFILEINFO>("\\");
    const DWORD flags = fixed ? fixed->dwFileFlags & fixed->dwFileFlagsMask : 0;
    if (flags & VS_FF_SPECIALBUILD)
        return Text("SpecialBuild");
    return Text(flags & VS_FF_PRIVATEBUILD ? "PrivateBuild" : "Comments");
}

} // namespace support
