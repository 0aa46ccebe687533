#include "platform/base/files.h"

#include "platform/base/handle.h"
#include "platform/base/strings.h"

namespace base {
namespace {

constexpr char kSeparators[] = "\\/";

bool WriteNewFile(const std::string& path, std::string_view content)
{
    const FileHandle file(
        CreateFileA(path.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS, FILE_ATTRIBUTE_NORMAL, nullptr));
    DWORD written = 0;
    return file && WriteFile(file.Get(), content.data(), content.size(), &written, nullptr) &&
           written == content.size();
}

bool MoveOver(const std::string& path, const std::string& replacement)
{
    if (MoveFileExA(replacement.c_str(), path.c_str(), MOVEFILE_REPLACE_EXISTING))
        return true;
    // Windows 95 cannot do it in one step.
    return GetLastError() == ERROR_CALL_NOT_IMPLEMENTED && (DeleteFileA(path.c_str()) || !FileExists(path)) &&
           MoveFileA(replacement.c_str(), path.c_str());
}

} // namespace

std::string JoinPath(std::string_view folder, std::string_view name)
{
    std::string path(folder);
    if (!path.empty() && !path.ends_with('\\') && !path.ends_with('/'))
        path += '\\';
    return path.append(name.starts_with('\\') && !path.empty() ? name.substr(1) : name);
}

std::string FolderOf(std::string_view path)
{
    const size_t separator = path.find_last_of(kSeparators);
    return std::string(path.substr(0, separator == std::string_view::npos ? 0 : separator));
}

std::string FileNameOf(std::string_view path)
{
    return std::string(path.substr(path.find_last_of(kSeparators) + 1));
}

std::string TempFolder()
{
    char path[MAX_PATH + 1] = {};
    GetTempPathA(sizeof path, path);
    return path;
}

std::string SystemFolder()
{
    char path[MAX_PATH + 1] = {};
    GetSystemDirectoryA(path, sizeof path);
    return path;
}

bool FileExists(const std::string& path)
{
    const DWORD attributes = GetFileAttributesA(path.c_str());
    return attributes != INVALID_FILE_ATTRIBUTES && !(attributes & FILE_ATTRIBUTE_DIRECTORY);
}

bool FolderExists(const std::string& path)
{
    const DWORD attributes = GetFileAttributesA(path.c_str());
    return attributes != INVALID_FILE_ATTRIBUTES && (attributes & FILE_ATTRIBUTE_DIRECTORY);
}

bool CreateFolders(const std::string& path)
{
    if (FolderExists(path))
        return true;
    if (const std::string parent = FolderOf(path); !parent.empty())
        CreateFolders(parent);
    return CreateDirectoryA(path.c_str(), nullptr) || FolderExists(path);
}

std::optional<std::string> ReadWholeFile(const std::string& path)
{
    const FileHandle file(CreateFileA(path.c_str(), GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                                      OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr));
    if (!file)
        return std::nullopt;
    std::string content;
    char block[16384];
    for (DWORD count = 0; ReadFile(file.Get(), block, sizeof block, &count, nullptr); content.append(block, count)) {
        if (count == 0)
            return content;
    }
    return std::nullopt;
}

bool WriteWholeFile(const std::string& path, std::string_view content)
{
    const std::string draft = Format("%s.%lx.tmp", path.c_str(), GetCurrentThreadId());
    if (WriteNewFile(draft, content) && MoveOver(path, draft))
        return true;
    const DWORD error = GetLastError();
    DeleteFileA(draft.c_str());
    SetLastError(error);
    return false;
}

} // namespace base
