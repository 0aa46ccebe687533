#include "setup/update/thunks/new_files.h"

#include "platform/base/files.h"
#include "setup/update/file_listing.h"
#include "setup/update/thunks/version_stamp.h"

namespace update {
namespace {

using base::JoinPath;

std::optional<FileVersion> VersionOf(const std::string& path)
{
    VS_FIXEDFILEINFO block;
    if (ReadFixedVersionInfo(path, block) != StampStatus::Ok)
        return std::nullopt;
    return FileVersion{block.dwFileVersionMS, block.dwFileVersionLS};
}

/// Other programs use it too, and the stamp would have an older one take its place.
void KeepNewerRuntime(const std::string& folder)
{
    constexpr char kRuntime[] = "MSVCRT.DLL";
    const std::string installed = JoinPath(base::SystemFolder(), kRuntime), offered = JoinPath(folder, kRuntime);
    if (VersionOf(offered) < VersionOf(installed))
        CopyFileA(installed.c_str(), offered.c_str(), FALSE);
}

} // namespace

void PrepareNewFiles(const std::string& folder)
{
    constexpr uint32_t kHighestRevision = 9999999;
    FileVersion aboveAll = RevisionToFileVersion(kHighestRevision);
    ++aboveAll.low;

    KeepNewerRuntime(folder);
    const std::string backup = JoinPath(folder, "backup");
    base::CreateFolders(backup);
    for (const ListedFile& file : FilesIn(folder)) {
        const std::string path = JoinPath(folder, file.name);
        // Only the backup knows the true version afterwards.
        if (FileVersion former; CopyFileA(path.c_str(), JoinPath(backup, file.name).c_str(), FALSE))
            SetFileVersionStamp(path, former, aboveAll);
    }
}

} // namespace update
