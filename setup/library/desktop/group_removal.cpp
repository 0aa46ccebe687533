#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "setup/library/desktop/progman.h"
#include "setup/library/desktop/program_group.h"
#include "setup/library/install/install_set.h"
#include "setup/library/registry/keys.h"
#include "setup/library/registry/shared_lists.h"

#include <algorithm>

namespace setup {
namespace {

/// The fields of an item's line, in the order in which Program Manager reports them.
enum ItemField {
    kDescription,
    kCommand,
    kWorkingFolder,
    kIconPath,
    kX,
    kY,
    kIconIndex,
    kHotKey,
    kMinimized,
    kFields
};
/// The field of the group's line that counts its items.
constexpr size_t kItemCount = 2;

/// Quoted fields keep their quotation marks, and may hold commas.
Strings Fields(std::string_view line)
{
    Strings fields(1);
    bool isQuoted = false;
    for (const char c : line) {
        isQuoted ^= c == '"';
        if (c == ',' && !isQuoted)
            fields.emplace_back();
        else
            fields.back() += c;
    }
    fields.resize(std::max<size_t>(fields.size(), kFields));
    return fields;
}

bool Mentions(const std::string& line, const std::string& text)
{
    return base::ToUpper(line).find(base::ToUpper(text)) != std::string::npos;
}

bool StartsClientConfiguration(const std::string& item)
{
    return Mentions(item, "CLIENTCFG.EXE");
}

/// Makes the group the active one, and returns its own line followed by its items'; nothing if there is no such group.
Strings OpenGroup(const Progman& progman, const std::string& group)
{
    const Strings lines = SplitList(progman.ProgmanRequest(group).value_or(""), '\r');
    if (!lines.empty())
        progman.ProgmanExecute(base::Format("[CreateGroup(\"%s\")]", group.c_str()), 1);
    return lines;
}

/// An old server uses the client's program for its own configuration, and needs its own back.
void PointAtServerConfiguration(const Progman& progman, const std::string& item)
{
    const Strings old = Fields(item);
    const std::string folder = base::FolderOf(HomeDirectory()) + "\\Sbin";
    const std::string program = folder + "\\Srvcnfg.exe";
    const Strings fields{'"' + program + '"', old[kDescription], program, old[kIconIndex], old[kX], old[kY], folder,
                         old[kHotKey],        old[kMinimized]};
    progman.ProgmanExecute(base::Format("[ReplaceItem(%s)]", old[kDescription].c_str()), 2);
    progman.ProgmanExecute("[AddItem(" + base::Join(fields, ",") + ")]", 2);
}

void EmptyOwnGroup(const Progman& progman, const std::string& group)
{
    const Strings lines = OpenGroup(progman, group);
    if (lines.empty())
        return;
    const std::string ownConfiguration = '"' + SetupDescriptions("SetupPath").Text("progman", "clientcfg") + '"';
    // Each installed file has a value named after it.
    Strings files;
    for (const std::string& file : OpenMachineKey(kImagesKey).ValueNames())
        files.insert(files.end(), {file, ShortenIfBlank(file)});

    uint32_t deleted = 0;
    for (const std::string& item : std::span(lines).subspan(1)) {
        const std::string description = Fields(item)[kDescription];
        const bool isConfiguration = StartsClientConfiguration(item) && IsOldServerMachine();
        if (isConfiguration && !base::EqualsNoCase(description, ownConfiguration)) {
            PointAtServerConfiguration(progman, item);
        } else if (isConfiguration || std::ranges::any_of(files, [&](auto& file) { return Mentions(item, file); })) {
            progman.ProgmanExecute(base::Format("[DeleteItem(%s)]", description.c_str()), 1);
            ++deleted;
        }
    }
    if (base::ParseUnsigned(base::Trim(Fields(lines.front())[kItemCount])) == deleted)
        progman.ProgmanExecute(base::Format("[DeleteGroup(\"%s\")]", group.c_str()), 0);
}

void RestoreServerGroup(const Progman& progman, const std::string& group)
{
    for (const std::string& line : OpenGroup(progman, group)) {
        if (StartsClientConfiguration(line))
            PointAtServerConfiguration(progman, line);
    }
}

} // namespace

void RemoveProgramGroup()
{
    const auto ownGroup = OpenMachineKey(kDesktopKey).ReadString("ProgmanGroup");
    const auto serverGroup =
        IsOldServerMachine() ? OpenMachineKey(kServerKey).ReadString("ProgmanGroup") : std::nullopt;
    if (!ownGroup && !serverGroup)
        return;
    const Progman progman;
    if (ownGroup)
        EmptyOwnGroup(progman, *ownGroup);
    if (serverGroup && !base::EqualsNoCase(*serverGroup, ownGroup.value_or("")))
        RestoreServerGroup(progman, *serverGroup);
}

} // namespace setup
