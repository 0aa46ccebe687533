// The directory-assistance section of the client's INI file.
#pragma once

#include <windows.h>

#include <string>

namespace api {

/// Without a path, so that it is the one in the Windows directory.
constexpr char kClientIniFile[] = "ORVEX.INI";
constexpr char kDvdaSection[] = "DVDA";

/// Cut to fit a buffer of `size` bytes.
inline std::string ReadDvdaSetting(const char* key, const char* whenMissing, size_t size)
{
    std::string value(size, '\0');
    value.resize(GetPrivateProfileStringA(kDvdaSection, key, whenMissing, value.data(), size, kClientIniFile));
    return value;
}

/// A null value deletes the key.
inline void WriteDvdaSetting(const char* key, const char* value)
{
    WritePrivateProfileStringA(kDvdaSection, key, value, kClientIniFile);
}

} // namespace api
