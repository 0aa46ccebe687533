#include "installer/engine/file_version.h"

#include <windows.h>

#include <vector>

namespace installer {

bool CFileVersion::Load(const CInstallPath& file)
{
    m_words = {};
    DWORD unused = 0;
    std::vector<uint8_t> resource(GetFileVersionInfoSizeA(file.c_str(), &unused));
    void* found = nullptr;
    UINT size = 0;
    if (resource.empty() || !GetFileVersionInfoA(file.c_str(), 0, resource.size(), resource.data()) ||
        !VerQueryValueA(resource.data(), "\\", &found, &size) || size < sizeof(VS_FIXEDFILEINFO))
        return false;

    const auto& fixed = *static_cast<const VS_FIXEDFILEINFO*>(found);
    m_words = {HIWORD(fixed.dwFileVersionMS), LOWORD(fixed.dwFileVersionMS), HIWORD(fixed.dwFileVersionLS),
               LOWORD(fixed.dwFileVersionLS)};
    return true;
}

bool Supersedes(const CInstallPath& newFile, const CInstallPath& oldFile)
{
    CFileVersion newVersion;
    CFileVersion oldVersion;
    const bool newHasOne = newVersion.Load(newFile);
    if (newHasOne != oldVersion.Load(oldFile))
        return newHasOne;
    return newHasOne ? newVersion.IsNewerThan(oldVersion) : newFile.GetModifyTime() > oldFile.GetModifyTime();
}

} // namespace installer
