#include "installer/engine/removal.h"

#include "installer/engine/registration.h"

#include <algorithm>

namespace installer {
namespace {

bool RemoveFiles(const InstallProfile& installed, const UninstallLog& log,
                 const std::function<bool(const CInstallPath&)>& proceed)
{
    for (const auto& [group, properties] : installed.groups) {
        for (const LoggedFile& file : log.Files(group)) {
            const CInstallPath directory = installed.PathOf(file.destination);
            if (!directory.IsFull())
                continue;
            const CInstallPath path = directory / file.name;
            if (!proceed(path))
                return false;

            if (file.destination == kSystemDestination) {
                // The line goes first: a repeated run would take away another program's use.
                if (log.Record(group, {file.name}))
                    CSharedDllCount(path).Decrement();
            } else if (file.IsOurs() && (path.Delete() || !path.Exists())) {
                // The log outlives the installation, and the next file of this name may be somebody else's.
                log.Record(group, {file.name, file.destination});
            }
        }
    }
    return true;
}

void RemoveDirectories(const InstallProfile& installed)
{
    std::vector<CInstallPath> directories;
    for (const auto& [index, destination] : installed.destinations) {
        if (index >= 0 && destination.path.IsFull())
            directories.push_back(destination.path.Canonical());
    }
    // A directory's path is longer than its parent's.
    std::ranges::sort(directories, std::greater(), [](const CInstallPath& path) { return path.Text().size(); });
    for (const CInstallPath& directory : directories)
        directory.RemoveFolder();
}

} // namespace

bool RemovalRun(const InstallProfile& installed, const UninstallLog& log,
                const std::function<bool(const CInstallPath&)>& proceed, const std::function<void()>& removeItems)
{
    if (!RemoveFiles(installed, log, proceed))
        return false;
    removeItems();
    RemoveDirectories(installed);
    return true;
}

} // namespace installer
