#include "setup/library/install/install_list.h"

#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "setup/library/dialogs/texts.h"
#include "setup/library/install/file_retirement.h"
#include "setup/library/install/install_set.h"

#include <algorithm>
#include <cstdlib>

namespace setup {
namespace {

constexpr char kSystemFolderMark = '*';
constexpr char kTemporaryMark = '$';

InstallList g_list;

std::string TemporaryName(const std::vector<VEV_INSTALL_ITEM>& files, const std::string& destination)
{
    std::string name = MarkedName(destination, kTemporaryMark);
    const auto isTakenBy = [&](const VEV_INSTALL_ITEM& other) {
        return base::EqualsNoCase(other.temporary, name) && !base::EqualsNoCase(other.destination, destination);
    };
    while (std::ranges::any_of(files, isTakenBy))
        name += kTemporaryMark;
    return name;
}

void AddEntries(InstallList& list, const std::string& section, bool keepForServer)
{
    const base::ProfileFile ini = SetupIni();
    const std::string sourcePath = SetupValue("SourcePath");
    const std::string clientPath = ClientPath();
    // An entry reads disk:source=destination.
    for (const std::string& key : ini.Keys(section)) {
        const size_t colon = key.find(':');
        if (colon == std::string::npos)
            continue;
        const std::string target = ini.Text(section, key);
        const bool isSystemFile = target.starts_with(kSystemFolderMark);
        const std::string destination =
            isSystemFile ? base::JoinPath(base::SystemFolder(), target.substr(1)) : base::JoinPath(clientPath, target);

        if (const int disk = std::atoi(key.c_str()); disk == 0)
            list.folders.push_back(destination);
        else
            list.files.push_back({base::JoinPath(sourcePath, key.substr(colon + 1)), destination,
                                  TemporaryName(list.files, destination), disk});
        if (isSystemFile && keepForServer)
            list.keptForServer.push_back(base::ToUpper(destination));
    }
}

} // namespace

InstallList& TheInstallList()
{
    return g_list;
}

Strings DeepestFirst(Strings folders)
{
    std::ranges::stable_sort(folders, {}, [](const std::string& path) { return -std::ranges::count(path, '\\'); });
    return folders;
}

void InstallList::AddSection(const std::string& section)
{
    const bool isWorkstation = section == kWorkstationSection;
    if (isWorkstation)
        keptForServer.clear();
    const bool keepForServer = isWorkstation && IsOldServerMachine();
    AddEntries(*this, section, keepForServer);
    for (const std::string& location : locations)
        AddEntries(*this, section + "_" + location, keepForServer);
}

void InstallList::OfferOptions(HWND owner)
{
    const base::ProfileFile ini = SetupIni();
    for (const std::string& section : ini.Keys("options")) {
        const std::string title = ini.Text("options", section);
        if (AskYesNo(owner, LoadText(IDS_OPTION_QUESTION) + (title.empty() ? section : title), IDS_OPTION_CAPTION))
            AddSection(section);
    }
}

void InstallList::CreateFolders() const
{
    base::CreateFolders(ResourcePath());
    for (const std::string& location : locations)
        base::CreateFolders(ResourcePath(location));
    for (const std::string& folder : folders)
        base::CreateFolders(folder);
}

} // namespace setup
