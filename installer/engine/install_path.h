#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace installer {

enum class SpecialFolder {
    Current,
    Windows,
    System,
    Program,
    Temporary,
};

/// The path of a file, or with a backslash at its end that of a directory.
class CInstallPath {
public:
    /// The drive lacks its colon, the extension its dot, and any directory but the root its last backslash.
    struct Parts {
        std::string drive;
        std::string directory;
        std::string title;
        std::string extension;
    };

    CInstallPath() = default;
    explicit CInstallPath(std::string text) : m_text(std::move(text)) {}
    explicit CInstallPath(SpecialFolder folder);
    /// A directory, whether or not the text ends in a backslash. An empty text gives an empty path.
    static CInstallPath OfFolder(std::string_view text);
    static CInstallPath Make(const Parts& parts);

    const std::string& Text() const { return m_text; }
    const char* c_str() const { return m_text.c_str(); }
    bool IsEmpty() const { return m_text.empty(); }
    /// Whether it starts at the root of a drive or at a server, and so does not depend on a current directory.
    bool IsFull() const;
    /// From the root, and without "." and "..".
    CInstallPath Canonical() const;

    Parts Split() const;
    std::string GetDrive() const { return Split().drive; }
    std::string GetDirectory() const { return Split().directory; }
    std::string GetDriveAndDirectory() const;
    std::string GetFileName() const;
    /// A file of this directory, or below it.
    CInstallPath operator/(std::string_view name) const;

    void SetDrive(char letter);
    /// Counts from the root, whether or not it starts with a backslash.
    void SetDirectory(std::string_view directory);
    /// Replaces the drive and the directory.
    void SetFolder(std::string_view folder);
    void SetTitle(std::string title);
    void SetExtension(std::string extension);
    void SetFileName(std::string_view name);
    void AppendDirectory(std::string_view name);
    /// Drops the last level of the directory and returns its name. The root stays as it is.
    std::string GoUp();
    void ToDriveRoot() { *this = Make({GetDrive(), "\\"}); }
    void Clear() { m_text.clear(); }

    // Failures leave their cause in GetLastError.
    bool Exists() const;
    /// Whether a search inside it finds anything. Below a drive's root even an empty directory holds "." and "..".
    bool HasEntries() const;
    /// Seconds since 1970; 0 when it cannot be read.
    uint32_t GetModifyTime() const;
    /// Also a file that is read-only.
    bool Delete() const;
    bool Rename(const CInstallPath& target) const;
    /// Renames it over an existing file, which a failure leaves as it was.
    bool Replace(const CInstallPath& target) const;
    /// Has Windows do the same when it next starts.
    bool ReplaceWhenWindowsStarts(const CInstallPath& target) const;

    /// Makes its directory the current one.
    bool CanEnterDirectory() const;
    /// With all missing levels; true when the directory exists afterwards.
    bool CreateFolder() const;
    void CreateDirectoryOrThrow() const;
    /// Only when it is empty.
    bool RemoveFolder() const;

    /// Changes the title to another, which no file of the directory has.
    bool MakeUniqueName(int tries = 1000);

private:
    std::string m_text;
};

/// A program's path as the start of a command line.
std::string QuotedIfBlank(const std::string& path);

} // namespace installer
