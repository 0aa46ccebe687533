// The folder on this computer that stands in for a home directory. It is one user's at a time. A hidden note in it says
// whose, and what each file held when it last agreed with the directory.
#pragma once

#include <windows.h>

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace provider {

/// Tells one content of a file from another. Empty when there is no file.
using Print = std::string;

constexpr char kFolderPrint[] = "folder";
/// Of a file that a program does not let others read.
constexpr char kHeldPrint[] = "held";
/// Stands before the print of what the directory held when a newer content could not be stored, but perhaps was.
constexpr char kUnsure = '?';

Print PrintOf(std::string_view content);

/// As files are told apart: the case of accented letters does not matter either, but "ss" is not a sharp s.
struct LessPath {
    bool operator()(const std::string& left, const std::string& right) const;
};

/// By the path below the folder, with its leading backslash.
using Prints = std::map<std::string, Print, LessPath>;

/// Empty when there is none.
Print PrintIn(const Prints& prints, const std::string& path);

class ProfileFolder {
public:
    static std::string Path();
    static bool IsNote(const std::string& path);
    /// The folder as the user left it on this computer, else empty. Another's files wait beside it until that user
    /// comes back. Nothing when that cannot be done.
    static std::optional<ProfileFolder> Claim(const std::string& user);
    /// Nothing unless the folder is this user's.
    static std::optional<ProfileFolder> Of(const std::string& user);

    /// Nothing when a part cannot be listed. Links are not followed.
    std::optional<Prints> List() const;
    std::optional<std::string> Read(const std::string& path) const;
    Print PrintAt(const std::string& path) const;

    bool Put(const std::string& path, const Print& print, std::string_view content) const;
    bool Remove(const std::string& path) const;
    /// Gives a file or folder another name, beside its own.
    bool Rename(const std::string& path);

    /// Writes `agreed` into the note.
    bool Save() const;
    /// Empties the folder, which is then nobody's.
    void Release();

    /// What the files held when they last agreed with the directory.
    Prints agreed;

private:
    explicit ProfileFolder(std::string owner) : m_owner(std::move(owner)) {}

    std::string m_owner;
};

} // namespace provider
