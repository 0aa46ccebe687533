#pragma once

#include "platform/base/files.h"
#include "platform/base/handle.h"

#include <vector>

namespace update {

struct ListedFile {
    std::string name;
    uint64_t size;
};

/// Without subfolders and what is in them. A folder that cannot be read has none.
inline std::vector<ListedFile> FilesIn(const std::string& folder)
{
    std::vector<ListedFile> files;
    WIN32_FIND_DATAA entry;
    const base::FindHandle search(FindFirstFileA(base::JoinPath(folder, "*").c_str(), &entry));
    for (bool more = static_cast<bool>(search); more; more = FindNextFileA(search.Get(), &entry)) {
        if (!(entry.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY))
            files.push_back({entry.cFileName, uint64_t{entry.nFileSizeHigh} << 32 | entry.nFileSizeLow});
    }
    return files;
}

} // namespace update
