#include "installer/engine/install_profile.h"

#include "installer/archive/native_file.h"
#include "installer/engine/profile_section.h"
#include "installer/errors/exceptions.h"
#include "platform/base/profile_file.h"

#include <algorithm>
#include <cstdlib>

namespace installer {
namespace {

constexpr char kDestinations[] = "destinations";
constexpr char kGroups[] = "groups";
constexpr char kTargets[] = "targets";
constexpr char kDiskettes[] = "diskettes";

/// Of the log alone, and higher than a profile's own.
constexpr int16_t kFirstSetApart = 1000;

CDestination DestinationFrom(const CProfileValue& line)
{
    return {line.ExtractField(0), line.ExtractShort(1, kNoDestination), CInstallPath::OfFolder(line.ExtractField(2))};
}

CInstallEntry EntryFrom(const CProfileValue& line, const std::string& group)
{
    const int diskette = line.ExtractShort(3);
    return {.name = line.Key(),
            .size = static_cast<uint32_t>(line.ExtractLong(0)),
            .kind = static_cast<CInstallEntry::Kind>(line.ExtractShort(1)),
            .fileCount = line.ExtractShort(2),
            .diskette = std::abs(diskette),
            .late = diskette < 0,
            .destination = line.ExtractShort(4),
            .text = line.ExtractField(5),
            .group = group};
}

LoggedFile LoggedFileFrom(const CProfileValue& line)
{
    return {line.Key(), line.ExtractShort(0), line.ExtractFlag(1), line.ExtractFlag(2)};
}

} // namespace

InstallProfile::InstallProfile()
    : destinations{{kWindowsDestination, {.path = CInstallPath(SpecialFolder::Windows)}},
                   {kSystemDestination, {.path = CInstallPath(SpecialFolder::System)}},
                   {kTemporaryDestination, {.path = CInstallPath(SpecialFolder::Temporary)}}}
{
}

void InstallProfile::ReadDestinations(const CInstallPath& file)
{
    const std::vector<CProfileValue> lines = ReadSection(file, kDestinations);
    if (lines.empty())
        throw CInstallProfileException(CInstallProfileException::kNoDestinations);
    for (const CProfileValue& line : lines)
        destinations[line.KeyNumber()] = DestinationFrom(line);
}

void InstallProfile::ReadGroups(const CInstallPath& file)
{
    for (const CProfileValue& line : ReadSection(file, kGroups)) {
        groups[line.Key()] = {line.ExtractField(0), line.ExtractField(1), line.ExtractFlag(2), line.ExtractFlag(3),
                              line.ExtractFlag(4)};
    }
}

void InstallProfile::ReadTargets(const CInstallPath& file)
{
    for (const CProfileValue& line : ReadSection(file, kTargets)) {
        targets[base::ToLower(line.Key())] = {line.ExtractShort(0), line.ExtractShort(1), line.ExtractFlag(2),
                                              line.ExtractField(3), line.ExtractField(4), line.ExtractField(5),
                                              line.ExtractField(6)};
    }
}

void InstallProfile::ReadEntries(const CInstallPath& file)
{
    for (const auto& [name, group] : groups) {
        for (const CProfileValue& line : ReadSection(file, name))
            entries.push_back(EntryFrom(line, name));
    }
    std::ranges::stable_sort(entries, {},
                             [](const CInstallEntry& entry) { return std::pair(entry.diskette, entry.late); });
}

void InstallProfile::ReadDiskettes(const CInstallPath& file)
{
    for (const CProfileValue& line : ReadSection(file, kDiskettes))
        diskettes[line.KeyNumber()] = {line.ExtractField(0), line.ExtractField(1)};
}

void InstallProfile::ResolveDestinations(const CInstallPath& location)
{
    destinations[kMainDestination].path = location;
    for (size_t pass = 0; pass < destinations.size(); ++pass) {
        bool allResolved = true;
        for (auto& [index, destination] : destinations) {
            if (destination.parent == kNoDestination || !destination.path.IsEmpty())
                continue;
            destination.path = PathOf(destination.parent);
            if (destination.path.IsEmpty())
                allResolved = false;
            else
                destination.path.AppendDirectory(destination.name);
        }
        if (allResolved)
            return;
    }
    throw CInstallProfileException(CInstallProfileException::kUnresolvedDestination);
}

void InstallProfile::SelectTypicalGroups()
{
    for (auto& [name, group] : groups)
        group.selected = group.typical;
}

void InstallProfile::WriteLog(const CInstallPath& log) const
{
    const auto write = [file = base::ProfileFile(log.Text())](const char* section, const std::string& key,
                                                              const std::string& text) {
        if (!file.Write(section, key, text))
            ThrowLastFileError();
    };
    const UninstallLog earlier(log);
    for (const auto& [index, destination] : destinations) {
        if (index < 0)
            continue;
        if (!base::EqualsNoCase(earlier.PathOf(index).Text(), destination.path.Text()) && !earlier.SetApart(index))
            ThrowLastFileError();
        write(kDestinations, std::to_string(index),
              base::Format("%s|%d|%s", destination.name.c_str(), destination.parent, destination.path.c_str()));
    }
    for (const auto& [name, group] : groups) {
        write(kGroups, name,
              base::Format("%s|%s|%d|%d|%d", group.firstText.c_str(), group.secondText.c_str(), group.minimum,
                           group.typical, group.custom));
    }
    for (const auto& [name, target] : targets) {
        if (!target.programPath.empty())
            write(kTargets, name,
                  base::Format("%d|%d|%d|%s|%s|%s|%s", target.iconIndex, target.hotKey, target.minimized,
                               target.title.c_str(), target.arguments.c_str(), target.iconFile.c_str(),
                               target.programPath.c_str()));
    }
}

CInstallPath InstallProfile::PathOf(int16_t destination) const
{
    const auto found = destinations.find(destination);
    return found == destinations.end() ? CInstallPath() : found->second.path;
}

uint32_t InstallProfile::TotalSize() const
{
    uint32_t total = 0;
    for (const CInstallEntry& entry : entries)
        total += IsSelected(entry) ? entry.size : 0;
    return total;
}

std::vector<LoggedFile> UninstallLog::Files(const std::string& group) const
{
    std::vector<LoggedFile> files;
    for (const CProfileValue& line : ReadSection(m_file, group))
        files.push_back(LoggedFileFrom(line));
    return files;
}

std::string UninstallLog::GroupOf(const std::string& group, const LoggedFile& file) const
{
    const bool isLogged = !base::ProfileFile(m_file.Text()).Text(group, file.name).empty();
    const int16_t owner = LoggedFileFrom({m_file, group, file.name}).destination;
    const bool isTaken = isLogged && owner != file.destination && owner != kNoDestination;
    return isTaken ? base::Format("%s %d", group.c_str(), file.destination) : group;
}

LoggedFile UninstallLog::Find(const std::string& group, const LoggedFile& file) const
{
    const LoggedFile earlier = LoggedFileFrom({m_file, GroupOf(group, file), file.name});
    return earlier.destination == file.destination ? earlier : LoggedFile{file.name, file.destination};
}

bool UninstallLog::Add(const std::string& group, const LoggedFile& file) const
{
    const std::string ownGroup = GroupOf(group, file);
    return (ownGroup == group || base::ProfileFile(m_file.Text()).Write(kGroups, ownGroup, "")) &&
           Record(ownGroup, file);
}

bool UninstallLog::Record(const std::string& group, const LoggedFile& file) const
{
    return base::ProfileFile(m_file.Text())
        .Write(group, file.name, base::Format("%d|%d|%d", file.destination, file.placed, file.replacing));
}

bool UninstallLog::SetApart(int16_t destination) const
{
    const base::ProfileFile log(m_file.Text());
    int16_t apart = kFirstSetApart;
    while (!log.Text(kDestinations, std::to_string(apart)).empty())
        ++apart;

    bool isWritten = true;
    for (const std::string& group : log.Keys(kGroups)) {
        std::vector<LoggedFile> files = Files(group);
        std::erase_if(files, [&](const LoggedFile& file) { return file.destination != destination || !file.IsOurs(); });
        if (files.empty())
            continue;
        const std::string ownGroup = base::Format("%s %d", group.c_str(), apart);
        isWritten = isWritten && log.Write(kDestinations, std::to_string(apart), "|-1|" + PathOf(destination).Text()) &&
                    log.Write(kGroups, ownGroup, "");
        for (const LoggedFile& file : files)
            isWritten = isWritten && Record(ownGroup, {file.name, apart, file.placed, file.replacing}) &&
                        Record(group, {file.name, destination});
    }
    return isWritten;
}

CInstallPath UninstallLog::PathOf(int16_t destination) const
{
    return DestinationFrom({m_file, kDestinations, std::to_string(destination)}).path;
}

} // namespace installer
