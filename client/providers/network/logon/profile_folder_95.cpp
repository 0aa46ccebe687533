#include "client/providers/network/logon/profile_folder_95.h"

#include "client/providers/network/logon/stored_value_95.h"
#include "platform/base/files.h"
#include "platform/base/handle.h"
#include "platform/base/strings.h"

#include <cstring>
#include <vector>

namespace provider {
namespace {

constexpr char kNote[] = "\\VEVUSER.DAT";

std::string NotePath()
{
    return ProfileFolder::Path() + kNote;
}

/// Where a user's files wait while others use the computer.
std::string PathAside(const std::string& user)
{
    std::string path = ProfileFolder::Path() + '.';
    for (const char c : user)
        path += std::strchr("\\/:*?\"<>|%", c) ? base::Format("%%%02X", c) : std::string(1, c);
    return path;
}

struct Entry {
    std::string path;
    DWORD attributes;

    bool IsFolder() const { return attributes & FILE_ATTRIBUTE_DIRECTORY; }
};

/// Each folder comes right before its content. False when a folder cannot be listed.
bool ListEntries(std::vector<Entry>& entries, const std::string& folder = "")
{
    WIN32_FIND_DATAA found;
    const base::FindHandle search(FindFirstFileA((ProfileFolder::Path() + folder + "\\*.*").c_str(), &found));
    if (!search)
        return GetLastError() == ERROR_FILE_NOT_FOUND;
    do {
        // A character that the code page lacks may have become a backslash or a dot, and the name a path to somewhere
        // else.
        const bool isName = !std::strpbrk(found.cFileName, "\\/?") && !std::string_view(found.cFileName).ends_with('.');
        const std::string name = isName ? found.cFileName : found.cAlternateFileName;
        const Entry entry{folder + '\\' + name, found.dwFileAttributes};
        if (name.empty() || name == "." || name == ".." || ProfileFolder::IsNote(entry.path))
            continue;
        entries.push_back(entry);
        if (entry.IsFolder() && !(entry.attributes & FILE_ATTRIBUTE_REPARSE_POINT) && !ListEntries(entries, entry.path))
            return false;
    } while (FindNextFileA(search.Get(), &found));
    return true;
}

/// Gives a file or folder another name beside its own, such as "NAME (2).TXT". Returns the new path, or nothing.
std::optional<std::string> MoveBeside(const std::string& path)
{
    constexpr int kMostCopies = 1000;
    const std::string name = base::FileNameOf(path);
    const size_t dot = path.size() - name.size() + std::min(name.rfind('.'), name.size());
    for (int number = 2; number < kMostCopies; ++number) {
        const std::string other = path.substr(0, dot) + base::Format(" (%d)", number) + path.substr(dot);
        if (MoveFileA(path.c_str(), other.c_str()))
            return other;
        if (GetLastError() != ERROR_ALREADY_EXISTS && GetLastError() != ERROR_FILE_EXISTS)
            break;
    }
    return std::nullopt;
}

bool Delete(const std::string& path, bool isFolder)
{
    SetFileAttributesA(path.c_str(), FILE_ATTRIBUTE_NORMAL);
    return isFolder ? RemoveDirectoryA(path.c_str()) : DeleteFileA(path.c_str());
}

/// Leaves only the note.
bool Empty()
{
    std::vector<Entry> entries;
    bool emptied = base::CreateFolders(ProfileFolder::Path()) && ListEntries(entries);
    for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry)
        emptied &= Delete(ProfileFolder::Path() + entry->path, entry->IsFolder());
    return emptied;
}

} // namespace

Print PrintOf(std::string_view content)
{
    uint64_t hash = 0xCBF29CE484222325;
    for (const char c : content)
        hash = (hash ^ static_cast<uint8_t>(c)) * 0x100000001B3;
    return base::Format("%08X%08X-%X", static_cast<unsigned>(hash >> 32), static_cast<unsigned>(hash), content.size());
}

bool LessPath::operator()(const std::string& left, const std::string& right) const
{
    const auto fold = [](std::string path) {
        CharUpperBuffA(path.data(), path.size());
        return path;
    };
    return fold(left) < fold(right);
}

Print PrintIn(const Prints& prints, const std::string& path)
{
    const auto found = prints.find(path);
    return found == prints.end() ? "" : found->second;
}

std::string ProfileFolder::Path()
{
    return WindowsPath("VevUserProfile");
}

bool ProfileFolder::IsNote(const std::string& path)
{
    return base::EqualsNoCase(path, kNote);
}

std::optional<ProfileFolder> ProfileFolder::Claim(const std::string& user)
{
    // An earlier version kept its note beside the folder, and only while the directory lacked part of it.
    MoveFileA((Path() + ".new").c_str(), NotePath().c_str());
    if (auto own = Of(user))
        return own;
    if (const auto note = base::ReadWholeFile(NotePath())) {
        const std::string owner = note->substr(0, note->find('\n'));
        if (!MoveFileA(Path().c_str(), PathAside(owner).c_str()))
            return std::nullopt;
    }
    // Without a note the files are an earlier version's, which stored none unless Windows kept profiles.
    std::vector<Entry> unclaimed;
    if (base::FolderExists(Path()) && !(ListEntries(unclaimed) && unclaimed.empty())) {
        const std::string old = Path() + ".old";
        MoveBeside(old);
        if (!MoveFileA(Path().c_str(), old.c_str()))
            return std::nullopt;
    }
    if (!base::CreateFolders(Path()))
        return std::nullopt;
    const std::string aside = PathAside(user);
    if (base::FolderExists(aside) && (!RemoveDirectoryA(Path().c_str()) || !MoveFileA(aside.c_str(), Path().c_str())))
        return std::nullopt;
    if (auto own = Of(user))
        return own;
    const ProfileFolder folder(user);
    return folder.Save() ? std::optional(folder) : std::nullopt;
}

std::optional<ProfileFolder> ProfileFolder::Of(const std::string& user)
{
    const std::string note = base::ReadWholeFile(NotePath()).value_or("");
    const auto lines = base::Split(note, '\n');
    if (user.empty() || lines.front() != user)
        return std::nullopt;
    ProfileFolder folder(user);
    for (const std::string_view line : std::span(lines).subspan(1)) {
        if (const size_t path = line.find('\\'); path != line.npos)
            folder.agreed.emplace(line.substr(path), line.substr(0, path));
    }
    return folder;
}

std::optional<Prints> ProfileFolder::List() const
{
    std::vector<Entry> entries;
    if (!ListEntries(entries))
        return std::nullopt;
    Prints prints;
    for (const Entry& entry : entries)
        prints.emplace(entry.path, PrintAt(entry.path));
    return prints;
}

std::optional<std::string> ProfileFolder::Read(const std::string& path) const
{
    return base::ReadWholeFile(Path() + path);
}

Print ProfileFolder::PrintAt(const std::string& path) const
{
    if (base::FolderExists(Path() + path))
        return kFolderPrint;
    if (!base::FileExists(Path() + path))
        return "";
    const auto content = Read(path);
    return content ? PrintOf(*content) : kHeldPrint;
}

bool ProfileFolder::Put(const std::string& path, const Print& print, std::string_view content) const
{
    const std::string full = Path() + path;
    if (print == kFolderPrint)
        return base::CreateFolders(full);
    base::CreateFolders(base::FolderOf(full));
    SetFileAttributesA(full.c_str(), FILE_ATTRIBUTE_NORMAL);
    // The path may leave no room for a longer one beside it.
    const std::string draft = Path() + ".tmp";
    const bool isPut = base::WriteWholeFile(draft, content) && (DeleteFileA(full.c_str()) || !base::FileExists(full)) &&
                       MoveFileA(draft.c_str(), full.c_str());
    DeleteFileA(draft.c_str());
    return isPut;
}

bool ProfileFolder::Remove(const std::string& path) const
{
    return Delete(Path() + path, base::FolderExists(Path() + path));
}

bool ProfileFolder::Rename(const std::string& path)
{
    const auto other = MoveBeside(Path() + path);
    // Or it would pass for the file that had this name before.
    if (other)
        agreed.erase(other->substr(Path().size()));
    return other.has_value();
}

bool ProfileFolder::Save() const
{
    std::string note = m_owner + '\n';
    for (const auto& [path, print] : agreed)
        note += print + path + '\n';
    return base::WriteWholeFile(NotePath(), note) &&
           SetFileAttributesA(NotePath().c_str(), FILE_ATTRIBUTE_HIDDEN | FILE_ATTRIBUTE_SYSTEM);
}

void ProfileFolder::Release()
{
    // A file that is gone because of this must not pass for one that the user has deleted.
    Prints left = std::exchange(agreed, {});
    if (Save() && Empty()) {
        Delete(NotePath(), false);
        return;
    }
    // Nor must one that a program still holds pass for the user's new work.
    std::erase_if(left, [&](const auto& file) { return PrintAt(file.first).empty(); });
    agreed = std::move(left);
    Save();
}

} // namespace provider
