// What is to be installed, as the install profile describes it; or, read from the uninstall log, what was.
#pragma once

#include "installer/archive/format.h"
#include "installer/engine/install_path.h"
#include "platform/base/strings.h"

#include <map>
#include <vector>

namespace installer {

/// The directory that the user chooses, and the three that every profile may name without declaring them.
constexpr int16_t kMainDestination = 0;
constexpr int16_t kWindowsDestination = -2;
constexpr int16_t kSystemDestination = -3;
constexpr int16_t kTemporaryDestination = -4;

constexpr int16_t kNoHotKey = -1;

struct CDestination {
    /// Below its parent.
    std::string name;
    int16_t parent = kNoDestination;
    /// Empty until it is resolved.
    CInstallPath path;
};

struct CInstallGroup {
    std::string firstText;
    std::string secondText;
    bool minimum = false;
    bool typical = false;
    bool custom = false;
    bool selected = false;
};

/// A file on a diskette.
struct CInstallEntry {
    enum Kind : int16_t {
        kSingleFile,
        kArchive,
    };

    /// Relative to the source directory.
    std::string name;
    /// Of what it installs.
    uint32_t size = 0;
    Kind kind = kSingleFile;
    int16_t fileCount = 0;
    int diskette = 0;
    /// Comes after the other entries of its diskette.
    bool late = false;
    /// Of a single file; the members of an archive have their own.
    int16_t destination = kNoDestination;
    std::string text;
    std::string group;
};

/// A Program Manager item.
struct CInstallTarget {
    int16_t iconIndex = 0;
    int16_t hotKey = kNoHotKey;
    bool minimized = false;
    std::string title;
    std::string arguments;
    /// In the main destination; empty for the program's own icon.
    std::string iconFile;
    /// Empty until the program is installed.
    std::string programPath;
};

struct Diskette {
    std::string label;
    std::string text;
};

struct InstallProfile {
    /// Holds the built-in destinations.
    InstallProfile();

    /// Throws when the file declares none.
    void ReadDestinations(const CInstallPath& file);
    void ReadGroups(const CInstallPath& file);
    void ReadTargets(const CInstallPath& file);
    /// Those of the groups that were read.
    void ReadEntries(const CInstallPath& file);
    void ReadDiskettes(const CInstallPath& file);

    /// Gives the main destination its path, and every other one a path below its parent's. Throws when it cannot.
    void ResolveDestinations(const CInstallPath& location);
    void SelectTypicalGroups();
    /// Adds the destinations, the groups and the targets that were installed to the uninstall log, where the files of
    /// an installation in another directory are set apart. Throws when it cannot.
    void WriteLog(const CInstallPath& log) const;

    /// Empty when the destination is not declared or has no path.
    CInstallPath PathOf(int16_t destination) const;
    bool IsSelected(const CInstallEntry& entry) const { return groups.at(entry.group).selected; }
    /// Of the selected entries.
    uint32_t TotalSize() const;

    std::map<int16_t, CDestination> destinations;
    std::map<std::string, CInstallGroup, base::LessNoCase> groups;
    /// By the program's file name, in lower case.
    std::map<std::string, CInstallTarget> targets;
    /// In the order in which they are installed.
    std::vector<CInstallEntry> entries;
    std::map<int, Diskette> diskettes;
};

/// A line of a group's section in the uninstall log.
struct LoggedFile {
    std::string name;
    int16_t destination = kNoDestination;
    /// The new file was moved into place.
    bool placed = false;
    /// It took the place of another, or will at the next restart.
    bool replacing = false;

    bool IsOurs() const { return placed || replacing; }
};

class UninstallLog {
public:
    explicit UninstallLog(CInstallPath file) : m_file(std::move(file)) {}

    std::vector<LoggedFile> Files(const std::string& group) const;
    /// What the log says of a file that was found in its place; it is not ours when there is no such line.
    LoggedFile Find(const std::string& group, const LoggedFile& file) const;
    bool Add(const std::string& group, const LoggedFile& file) const;
    /// Replaces a line of Files.
    bool Record(const std::string& group, const LoggedFile& file) const;
    /// Gives the files of a destination, which is to have another directory, a destination and groups of their own.
    bool SetApart(int16_t destination) const;
    /// Where the last installation had a destination; empty when the log does not say.
    CInstallPath PathOf(int16_t destination) const;
    const CInstallPath& File() const { return m_file; }

private:
    /// A file whose name the group has for another destination gets a group of its own.
    std::string GroupOf(const std::string& group, const LoggedFile& file) const;

    CInstallPath m_file;
};

} // namespace installer
