#include "client/providers/network/logon/user_profile_95.h"

#include "client/providers/network/interface_95.h"
#include "client/providers/network/logon/stored_value_95.h"
#include "client/providers/network/resource.h"
#include "client/shared/login_state.h"
#include "platform/base/files.h"
#include "platform/base/immortal.h"

#include <algorithm>
#include <cstring>
#include <set>

namespace provider {
namespace {

constexpr char kHomeKeyword[] = "!WIN95HOMEDIR";
constexpr uint32_t kVendor = 18;
constexpr uint32_t kFirstAttribute = 100'000;
constexpr uint32_t kSurplusLimit = 101'000;

enum class EntryKind : uint8_t {
    File = 1,
    Folder = 2,
};

struct Header {
    EntryKind kind;
    char path[255]; ///< begins with a backslash
};

base::Immortal<std::string> g_restoredFor;

std::string LocalFolder()
{
    return WindowsPath("VevUserProfile");
}

/// This file names the user whose profile the folder holds, for as long as the directory lacks part of it.
std::string UnstoredNote()
{
    return LocalFolder() + ".new";
}

/// Where such a profile waits while others use the machine.
std::string FolderAside(std::string user)
{
    std::ranges::replace_if(
        user, [](char c) { return std::strchr("\\/:*?\"<>|", c); }, '_');
    return LocalFolder() + '.' + user;
}

bool ProfileRoams()
{
    const auto home = ProfileEntry(kHomeKeyword);
    return home && !base::FolderExists(*home);
}

StoredValue StoredEntry(DirectorySession& session, uint32_t number)
{
    return {session, client::LoggedInUser(), VEV_CLASS_USER, {kVendor, number}};
}

struct LocalEntry {
    std::string path; ///< below the profile folder, with a leading backslash
    DWORD attributes;

    bool IsFolder() const { return attributes & FILE_ATTRIBUTE_DIRECTORY; }
};

/// Each folder comes right before its content. Links are not followed. False when a folder cannot be listed.
bool ListLocalEntries(std::vector<LocalEntry>& entries, const std::string& folder = "")
{
    WIN32_FIND_DATAA found;
    const base::FindHandle search(FindFirstFileA((LocalFolder() + folder + "\\*.*").c_str(), &found));
    if (!search)
        return GetLastError() == ERROR_FILE_NOT_FOUND;
    do {
        // A character that the code page lacks may have become a backslash or a dot, and the name a path to somewhere
        // else.
        const bool isName = !std::strpbrk(found.cFileName, "\\/?") && !std::string_view(found.cFileName).ends_with('.');
        const std::string name = isName ? found.cFileName : found.cAlternateFileName;
        if (name.empty() || name == "." || name == "..")
            continue;
        const LocalEntry entry{folder + '\\' + name, found.dwFileAttributes};
        entries.push_back(entry);
        if (entry.IsFolder() && !(entry.attributes & FILE_ATTRIBUTE_REPARSE_POINT) &&
            !ListLocalEntries(entries, entry.path))
            return false;
    } while (FindNextFileA(search.Get(), &found));
    return true;
}

bool EmptyLocalFolder()
{
    std::vector<LocalEntry> entries;
    bool emptied = base::CreateFolders(LocalFolder()) && ListLocalEntries(entries);
    for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
        const std::string path = LocalFolder() + entry->path;
        SetFileAttributesA(path.c_str(), FILE_ATTRIBUTE_NORMAL);
        if (!(entry->IsFolder() ? RemoveDirectoryA(path.c_str()) : DeleteFileA(path.c_str())))
            emptied = false;
    }
    return emptied;
}

/// Where an entry belongs; nothing when its path is not terminated or would lead out of the folder or to a device.
std::optional<std::string> LocalPathOf(const Header& header)
{
    const std::string_view path = base::TextIn(header.path);
    if (path.size() == sizeof header.path || !path.starts_with('\\') || path.find_first_of(":/") != path.npos)
        return std::nullopt;
    // Windows 95 also reads "..." as a way up.
    const auto isOnlyDots = [](std::string_view component) { return base::Trim(component, ". ").empty(); };
    if (std::ranges::any_of(base::Split(path.substr(1), '\\'), isOnlyDots))
        return std::nullopt;

    char full[2 * MAX_PATH] = "";
    GetFullPathNameA(LocalFolder().append(path).c_str(), sizeof full, full, nullptr);
    return base::StartsWithNoCase(full, LocalFolder() + '\\') ? std::optional<std::string>(full) : std::nullopt;
}

/// False when a file's content could not be written. What cannot even be created is passed over, unless the disk is
/// full.
bool RestoreEntry(std::string_view value)
{
    Header header{};
    if (value.size() < sizeof header)
        return true;
    std::memcpy(&header, value.data(), sizeof header);
    const auto path = LocalPathOf(header);
    if (path && header.kind == EntryKind::Folder)
        base::CreateFolders(*path);
    if (!path || header.kind != EntryKind::File)
        return true;

    base::CreateFolders(base::FolderOf(*path));
    const base::FileHandle file(CreateFileA(path->c_str(), GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS, 0, nullptr));
    if (!file)
        return GetLastError() != ERROR_DISK_FULL;
    const std::string_view content = value.substr(sizeof header);
    DWORD written = 0;
    return WriteFile(file.Get(), content.data(), content.size(), &written, nullptr) && written == content.size();
}

bool RestoreEntries(DirectorySession& session)
{
    std::set<std::string> restored;
    for (uint32_t number = kFirstAttribute;; ++number) {
        const auto value = StoredEntry(session, number).Read();
        if (!value || value->empty())
            return value.has_value();
        // The second entry for a file is an old one that could not be deleted.
        const bool isNew = restored.insert(base::ToLower(value->substr(0, sizeof(Header)))).second;
        if (isNew && !RestoreEntry(*value))
            return false;
    }
}

/// The stored value for the path in `header`. Empty when there is none; nothing when the directory fails.
std::optional<std::string> FindStoredValue(DirectorySession& session, const Header& header)
{
    const std::string start = static_cast<char>(header.kind) + std::string(header.path) + '\0';
    for (uint32_t number = kFirstAttribute;; ++number) {
        auto value = StoredEntry(session, number).Read();
        if (!value || value->empty() || (value->size() >= sizeof header && base::StartsWithNoCase(*value, start)))
            return value;
    }
}

/// What is to be stored for an entry. Empty when it must be left out; nothing when the directory fails.
std::optional<std::string> ValueOf(DirectorySession& session, const LocalEntry& entry)
{
    Header header{entry.IsFolder() ? EntryKind::Folder : EntryKind::File};
    if (!base::CopyText(header.path, entry.path))
        return "";
    const auto content = entry.IsFolder() ? std::string() : base::ReadWholeFile(LocalFolder() + entry.path);
    // A file that a program still holds keeps its stored content.
    if (!content)
        return FindStoredValue(session, header);
    return std::string(reinterpret_cast<const char*>(&header), sizeof header) + *content;
}

/// Returns the number after the last entry, or nothing when the transfer broke off.
std::optional<uint32_t> StoreEntries(DirectorySession& session)
{
    std::vector<LocalEntry> entries;
    if (!base::CreateFolders(LocalFolder()) || !ListLocalEntries(entries))
        return std::nullopt;
    // All are gathered first, since writing one overwrites what was stored for another.
    std::vector<std::string> values;
    for (const LocalEntry& entry : entries) {
        auto value = ValueOf(session, entry);
        if (!value)
            return std::nullopt;
        if (!value->empty())
            values.push_back(std::move(*value));
    }
    uint32_t number = kFirstAttribute;
    for (const std::string_view value : values) {
        if (!StoredEntry(session, number++).Write(value.substr(0, sizeof(Header)), value.substr(sizeof(Header))))
            return std::nullopt;
    }
    return number;
}

/// Brings back a profile that could not be stored at the user's last logoff.
bool TakeBackFolderAside(const std::string& user)
{
    return EmptyLocalFolder() && RemoveDirectoryA(LocalFolder().c_str()) &&
           base::WriteWholeFile(UnstoredNote(), user) && MoveFileA(FolderAside(user).c_str(), LocalFolder().c_str());
}

/// False unless the folder then holds the user's whole profile, and nothing else.
bool FillLocalFolder(const std::string& user)
{
    if (const auto owner = base::ReadWholeFile(UnstoredNote())) {
        if (base::FolderExists(LocalFolder())) {
            if (*owner == user)
                return true;
            if (!MoveFileA(LocalFolder().c_str(), FolderAside(*owner).c_str()))
                return false;
        }
        DeleteFileA(UnstoredNote().c_str());
    }
    if (base::FolderExists(FolderAside(user)))
        return TakeBackFolderAside(user);

    DirectorySession session;
    if (!session)
        return false;
    // What stays behind may be another user's, and must not be stored as this one's.
    const bool emptied = EmptyLocalFolder();
    return RestoreEntries(session) && emptied;
}

} // namespace

void RestoreUserProfile()
{
    g_restoredFor->clear();
    if (ProfileRoams() && FillLocalFolder(client::LoggedInUser()))
        *g_restoredFor = client::LoggedInUser();
}

void StoreUserProfile()
{
    const std::string owner = std::exchange(*g_restoredFor, "");
    if (owner.empty())
        return;
    base::WriteWholeFile(UnstoredNote(), owner);
    if (owner != client::LoggedInUser() || !ProfileRoams())
        return;
    DirectorySession session;
    // The old entries are overwritten and the surplus goes last, so a transfer that breaks off leaves a profile.
    auto surplus = session ? StoreEntries(session) : std::nullopt;
    if (!surplus)
        return;
    VEV_STATUS status = VEV_OK;
    while (status == VEV_OK && *surplus < kSurplusLimit)
        status = StoredEntry(session, (*surplus)++).Delete();
    // An old entry that is left would be restored over a newer one.
    if (status == VEV_OK || status == VEV_ATTR_NOT_FOUND)
        DeleteFileA(UnstoredNote().c_str());
}

} // namespace provider

DWORD WINAPI NPGetHomeDirectory(char* path, DWORD* size)
{
    using namespace provider;
    return Entry([&]() -> DWORD {
        if (client::LoggedInUser().empty())
            return WN_NOT_LOGGED_ON;
        auto home = ProfileEntry(kHomeKeyword);
        if (home && !base::FolderExists(*home))
            home = base::CreateFolders(LocalFolder()) ? LocalFolder() : "";
        return GiveText(home.value_or(""), path, size);
    });
}
