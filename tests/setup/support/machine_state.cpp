#include "tests/setup/support/machine_state.h"

#include "platform/base/files.h"
#include "platform/base/strings.h"

#include <shellapi.h>

#include <algorithm>

namespace test {

base::RegistryKey Key(const std::string& path)
{
    return base::RegistryKey::Create(HKEY_LOCAL_MACHINE, path);
}

bool KeyExists(const std::string& path)
{
    return static_cast<bool>(base::RegistryKey::Open(HKEY_LOCAL_MACHINE, path));
}

std::string Value(const std::string& path, const char* name)
{
    const auto key = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, path);
    if (const auto number = key.ReadDword(name))
        return std::to_string(*number);
    if (const auto list = key.ReadStrings(name))
        return base::Join(*list, "|");
    return key.ReadString(name).value_or("(none)");
}

std::string Content(const std::string& path)
{
    return base::ReadWholeFile(path).value_or("(none)");
}

Texts FilesIn(const std::string& folder)
{
    Texts files;
    WIN32_FIND_DATAA entry;
    const base::FindHandle search(FindFirstFileA((folder + "\\*").c_str(), &entry));
    for (bool more = static_cast<bool>(search); more; more = FindNextFileA(search.Get(), &entry)) {
        const std::string name = entry.cFileName;
        if (!(entry.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY)) {
            files.push_back(name);
        } else if (!name.starts_with('.')) {
            for (const std::string& below : FilesIn(folder + "\\" + name))
                files.push_back(name + "\\" + below);
        }
    }
    std::ranges::sort(files);
    return files;
}

void DeleteFolder(const std::string& path)
{
    const std::string list = path + '\0';
    SHFILEOPSTRUCTA operation{.wFunc = FO_DELETE, .pFrom = list.c_str(), .fFlags = FOF_NO_UI};
    SHFileOperationA(&operation);
}

} // namespace test
