// The directory-assistance section of the client's INI file.
#pragma once

#include "platform/base/profile_file.h"

#include <windows.h>

namespace api {

/// Without a path, so that it is the one in the Windows directory.
constexpr char kClientIniFile[] = "ORVEX.INI";
constexpr char kDvdaSection[] = "DVDA";

/// Cut to fit a buffer of `size` bytes.
inline std::string ReadDvdaSetting(const char* key, const char* whenMissing, size_t size)
{
    return base::ProfileFile(kClientIniFile).Text(kDvdaSection, key, whenMissing).substr(0, size - 1);
}

/// A null value deletes the key.
inline bool WriteDvdaSetting(const char* key, const char* value)
{
    return WritePrivateProfileStringA(kDvdaSection, key, value, kClientIniFile);
}

} // namespace api
