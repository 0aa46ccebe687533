#include "installer/engine/install_path.h"

#include "installer/archive/native_file.h"
#include "installer/errors/exceptions.h"
#include "platform/base/files.h"
#include "platform/base/handle.h"
#include "platform/base/strings.h"
#include "platform/base/system_call.h"

#include <cstdlib>

namespace installer {
namespace {

constexpr char kSeparators[] = "\\/";

bool IsSeparator(char c)
{
    return c == '\\' || c == '/';
}

std::string FolderText(SpecialFolder folder)
{
    char path[MAX_PATH] = {};
    switch (folder) {
    case SpecialFolder::Current:
        GetCurrentDirectoryA(sizeof path, path);
        break;
    case SpecialFolder::Windows:
        GetWindowsDirectoryA(path, sizeof path);
        break;
    case SpecialFolder::System:
        return base::SystemFolder();
    case SpecialFolder::Program:
        return base::FolderOf(base::ModulePath());
    case SpecialFolder::Temporary:
        return base::TempFolder();
    }
    return path;
}

std::string RandomHexName()
{
    const int first = std::rand();
    return base::Format("%.4x%.4x", first, std::rand());
}

/// Windows 95 answers ERROR_CALL_NOT_IMPLEMENTED.
bool Move(const CInstallPath& source, const CInstallPath& target, DWORD flags)
{
    static const auto moveFile = base::BindSystemCall<decltype(MoveFileExA)>("kernel32.dll", "MoveFileExA");
    SetLastError(ERROR_CALL_NOT_IMPLEMENTED);
    return moveFile && moveFile(source.c_str(), target.c_str(), flags);
}

} // namespace

CInstallPath::CInstallPath(SpecialFolder folder) : CInstallPath(OfFolder(FolderText(folder))) {}

CInstallPath CInstallPath::OfFolder(std::string_view text)
{
    return CInstallPath(base::JoinPath(text, ""));
}

CInstallPath CInstallPath::Make(const Parts& parts)
{
    const std::string name = parts.extension.empty() ? parts.title : parts.title + '.' + parts.extension;
    return CInstallPath((parts.drive.empty() ? "" : parts.drive + ':') + base::JoinPath(parts.directory, name));
}

bool CInstallPath::IsFull() const
{
    if (m_text.size() < 3)
        return false;
    const bool onServer = m_text.starts_with("\\\\") && !IsSeparator(m_text[2]);
    return onServer || (m_text[1] == ':' && IsSeparator(m_text[2]));
}

CInstallPath CInstallPath::Canonical() const
{
    char full[MAX_PATH];
    const DWORD length = GetFullPathNameA(c_str(), sizeof full, full, nullptr);
    return 0 < length && length < sizeof full ? CInstallPath(full) : *this;
}

CInstallPath::Parts CInstallPath::Split() const
{
    Parts parts;
    std::string_view rest = m_text;
    if (rest.size() >= 2 && rest[1] == ':') {
        parts.drive = rest[0];
        rest.remove_prefix(2);
    }
    if (const size_t separator = rest.find_last_of(kSeparators); separator != rest.npos) {
        parts.directory = rest.substr(0, separator == 0 ? 1 : separator);
        rest.remove_prefix(separator + 1);
    }
    const size_t dot = rest.rfind('.');
    parts.title = rest.substr(0, dot);
    if (dot != rest.npos)
        parts.extension = rest.substr(dot + 1);
    return parts;
}

std::string CInstallPath::GetDriveAndDirectory() const
{
    const Parts parts = Split();
    return parts.drive.empty() ? parts.directory : parts.drive + ':' + parts.directory;
}

std::string CInstallPath::GetFileName() const
{
    const Parts parts = Split();
    return Make({.title = parts.title, .extension = parts.extension}).m_text;
}

CInstallPath CInstallPath::operator/(std::string_view name) const
{
    return CInstallPath(base::JoinPath(m_text, name));
}

void CInstallPath::SetDrive(char letter)
{
    Parts parts = Split();
    parts.drive = letter;
    *this = Make(parts);
}

void CInstallPath::SetDirectory(std::string_view directory)
{
    Parts parts = Split();
    parts.directory = '\\' + std::string(base::Trim(directory, kSeparators));
    *this = Make(parts);
}

void CInstallPath::SetFolder(std::string_view folder)
{
    *this = OfFolder(folder) / GetFileName();
}

void CInstallPath::SetTitle(std::string title)
{
    Parts parts = Split();
    parts.title = std::move(title);
    *this = Make(parts);
}

void CInstallPath::SetExtension(std::string extension)
{
    Parts parts = Split();
    parts.extension = std::move(extension);
    *this = Make(parts);
}

void CInstallPath::SetFileName(std::string_view name)
{
    *this = Make({GetDrive(), GetDirectory(), std::string(name)});
}

void CInstallPath::AppendDirectory(std::string_view name)
{
    SetFolder(base::JoinPath(GetDriveAndDirectory(), name));
}

std::string CInstallPath::GoUp()
{
    Parts parts = Split();
    std::string level = base::FileNameOf(parts.directory);
    parts.directory.resize(parts.directory.size() - level.size());
    *this = Make(parts);
    return level;
}

bool CInstallPath::Exists() const
{
    return GetFileAttributesA(c_str()) != INVALID_FILE_ATTRIBUTES;
}

bool CInstallPath::HasEntries() const
{
    WIN32_FIND_DATAA found;
    return static_cast<bool>(base::FindHandle(FindFirstFileA((*this / "*.*").c_str(), &found)));
}

uint32_t CInstallPath::GetModifyTime() const
{
    try {
        return ReadFileStatus(m_text).modifyTime;
    } catch (const CXFileException&) {
        return 0;
    }
}

bool CInstallPath::Delete() const
{
    if (const DWORD attributes = GetFileAttributesA(c_str());
        attributes != INVALID_FILE_ATTRIBUTES && (attributes & FILE_ATTRIBUTE_READONLY))
        SetFileAttributesA(c_str(), attributes & ~FILE_ATTRIBUTE_READONLY);
    return DeleteFileA(c_str());
}

bool CInstallPath::Rename(const CInstallPath& target) const
{
    return MoveFileA(c_str(), target.c_str());
}

bool CInstallPath::Replace(const CInstallPath& target) const
{
    if (Move(*this, target, MOVEFILE_REPLACE_EXISTING))
        return true;
    if (GetLastError() != ERROR_CALL_NOT_IMPLEMENTED)
        return false;
    if (!target.Exists())
        return Rename(target);

    // No rename replaces here, so the old file steps aside until the new one is in.
    CInstallPath aside = target;
    if (!aside.MakeUniqueName() || !target.Rename(aside))
        return false;
    const bool renamed = Rename(target);
    if (renamed && aside.Delete())
        return true;
    const DWORD error = GetLastError();
    if (renamed)
        target.Rename(*this);
    aside.Rename(target);
    SetLastError(error);
    return false;
}

bool CInstallPath::ReplaceWhenWindowsStarts(const CInstallPath& target) const
{
    return Move(*this, target, MOVEFILE_DELAY_UNTIL_REBOOT | MOVEFILE_REPLACE_EXISTING);
}

bool CInstallPath::CanEnterDirectory() const
{
    return SetCurrentDirectoryA(GetDriveAndDirectory().c_str());
}

bool CInstallPath::CreateFolder() const
{
    return base::CreateFolders(GetDriveAndDirectory());
}

void CInstallPath::CreateDirectoryOrThrow() const
{
    if (!CreateFolder())
        ThrowLastFileError();
}

bool CInstallPath::RemoveFolder() const
{
    return RemoveDirectoryA(GetDriveAndDirectory().c_str());
}

bool CInstallPath::MakeUniqueName(int tries)
{
    const std::string formerPath = m_text;
    while (tries-- > 0) {
        SetTitle(RandomHexName());
        if (!Exists() && !base::EqualsNoCase(m_text, formerPath))
            return true;
    }
    SetLastError(ERROR_CANNOT_MAKE);
    return false;
}

std::string QuotedIfBlank(const std::string& path)
{
    return path.find_first_of(" \t") == path.npos ? path : '"' + path + '"';
}

} // namespace installer
