#include "client/providers/network/logon/user_profile_95.h"

#include "client/providers/network/interface_95.h"
#include "client/providers/network/logon/stored_profile_95.h"
#include "client/providers/network/logon/user_watch_95.h"
#include "client/providers/network/resource.h"
#include "client/shared/login_state.h"
#include "platform/base/files.h"

namespace provider {
namespace {

constexpr char kHomeKeyword[] = "!WIN95HOMEDIR";

/// Nothing when the directory does not say.
std::optional<std::string> HomeEntry()
{
    std::optional<std::string> home;
    return ReadProfileEntry(kHomeKeyword, home) == VEV_OK ? home : std::nullopt;
}

bool ProfileRoams()
{
    const auto home = HomeEntry();
    return home && !base::FolderExists(*home);
}

/// Takes over what has changed in the directory since the two agreed. What has changed here as well gets another name.
/// False when the directory fails on the way.
bool TakeOver(ProfileFolder& folder, StoredProfile& stored)
{
    const bool isWhole = stored.Read([&](const std::string& path, const Print& theirs, std::string_view content) {
        Print agreed = PrintIn(folder.agreed, path);
        if (agreed == kUnsure + theirs)
            agreed = folder.agreed[path] = theirs;
        if (theirs == agreed)
            return;
        const Print ours = folder.PrintAt(path);
        const bool isOtherKind = (ours == kFolderPrint) != (theirs == kFolderPrint);
        const bool isInTheWay = !ours.empty() && ours != theirs && (ours != agreed || isOtherKind);
        if (isInTheWay && !folder.Rename(path))
            return;
        if (ours == theirs || folder.Put(path, theirs, content))
            folder.agreed[path] = theirs;
    });
    if (!isWhole)
        return false;
    // From the end, since a folder comes before its content.
    for (auto file = folder.agreed.end(); file != folder.agreed.begin();) {
        --file;
        if (stored.Files().contains(file->first))
            continue;
        const bool isUnchanged = folder.PrintAt(file->first) == file->second;
        // A folder with newer work in it stays, and is stored again.
        if (!isUnchanged || folder.Remove(file->first) || file->second == kFolderPrint)
            file = folder.agreed.erase(file);
    }
    return true;
}

/// True when all of the folder is then in the directory.
bool HandOver(ProfileFolder& folder, StoredProfile& stored)
{
    const auto files = folder.List();
    if (!files)
        return false;
    bool isWhole = true;
    StoredProfile::Paths changed;
    StoredProfile::Paths gone;
    for (const auto& [path, ours] : *files) {
        const Print theirs = PrintIn(stored.Files(), path);
        if (ours == theirs)
            continue;
        if (ours != kHeldPrint && theirs == PrintIn(folder.agreed, path) && StoredProfile::CanHold(path))
            changed.push_back(path);
        else
            isWhole = false;
    }
    for (const auto& [path, theirs] : stored.Files()) {
        if (!files->contains(path) && theirs == PrintIn(folder.agreed, path))
            gone.push_back(path);
    }
    return stored.Update(folder, changed, gone) && isWhole;
}

} // namespace

void RestoreUserProfile()
{
    const std::string user = client::LoggedInUser();
    auto folder = ProfileRoams() ? ProfileFolder::Claim(user) : std::nullopt;
    if (!folder)
        return;
    if (DirectorySession session; session) {
        StoredProfile stored(session, user);
        TakeOver(*folder, stored);
    }
    folder->Save();
}

void StoreUserProfile()
{
    const std::string user = client::LoggedInUser();
    auto folder = ProfileFolder::Of(user);
    if (!folder || !ProfileRoams())
        return;
    if (folder->List() == folder->agreed)
        return folder->Release();
    DirectorySession session;
    StoredProfile stored(session, user);
    if (session && TakeOver(*folder, stored) && HandOver(*folder, stored))
        folder->Release();
    else
        folder->Save();
}

} // namespace provider

DWORD WINAPI NPGetHomeDirectory(char* path, DWORD* size)
{
    using namespace provider;
    return Entry([&]() -> DWORD {
        const std::string user = client::LoggedInUser();
        if (user.empty() || g_isLogoutOwed())
            return WN_NOT_LOGGED_ON;
        auto home = HomeEntry();
        if (home && !base::FolderExists(*home))
            home = ProfileFolder::Claim(user) ? ProfileFolder::Path() : "";
        return GiveText(home.value_or(""), path, size);
    });
}
