// Files that a test puts into its workstation.
#pragma once

#include "platform/base/files.h"
#include "platform/base/registry.h"

#include <stdexcept>

namespace test {

/// Copies a file, creating its folder. The workstation's files are links to the build's, so what stands at `path`
/// must be deleted, never overwritten.
inline void PlaceCopy(const std::string& source, const std::string& path)
{
    base::CreateFolders(base::FolderOf(path));
    DeleteFileA(path.c_str());
    if (!CopyFileA(source.c_str(), path.c_str(), TRUE))
        throw std::runtime_error("cannot copy " + source + " to " + path);
}

inline void PlaceFile(const std::string& path, std::string_view content)
{
    base::CreateFolders(base::FolderOf(path));
    if (!base::WriteWholeFile(path, content))
        throw std::runtime_error("cannot write " + path);
}

/// Puts a program there that only records its start among the lab's host calls. The test needs the target labrecord.
inline void PlaceRecorder(const std::string& path)
{
    PlaceCopy("C:\\Lab\\labrecord.exe", path);
    // Where Wine has a program of that name, it would run its own.
    base::RegistryKey::Create(HKEY_CURRENT_USER, "Software\\Wine\\DllOverrides")
        .WriteString(base::FileNameOf(path).c_str(), "native");
}

} // namespace test
