#include "setup/update/program/replacement.h"

#include "orvex/login.h"
#include "platform/base/profile_file.h"
#include "platform/base/registry.h"
#include "platform/base/scope_exit.h"
#include "setup/update/file_listing.h"
#include "setup/update/folders.h"
#include "setup/update/program/texts.h"
#include "setup/update/program/thunk_libraries.h"

#include <algorithm>
#include <cstring>

namespace update {
namespace {

using base::JoinPath;

void Require(bool succeeded, UINT failure)
{
    if (!succeeded)
        throw Failure{Text(failure)};
}

uint64_t SizeOfClient(const std::string& source)
{
    uint64_t size = 0;
    for (const char* folder : {"WINDOWS", "WINDOWS\\HLPFILES", "WINDOWS\\MESSAGES"}) {
        for (const ListedFile& file : FilesIn(JoinPath(source, folder)))
            size += file.size;
    }
    return size;
}

uint64_t FreeSpace()
{
    DWORD sectorsPerCluster, bytesPerSector, freeClusters, clusters;
    if (GetDiskFreeSpaceA(WindowsDrive().c_str(), &sectorsPerCluster, &bytesPerSector, &freeClusters, &clusters))
        return uint64_t{freeClusters} * sectorsPerCluster * bytesPerSector;
    ShowError(FailureOfCall("GetDiskFreeSpace()", GetLastError()));
    throw Failure{Text(IDS_SPACE_UNKNOWN)};
}

/// Takes a text of a list's record, with the length before it and the NUL behind it.
std::span<char> TakeText(FileList& position)
{
    uint16_t length;
    std::memcpy(&length, position, sizeof length);
    const std::span text(reinterpret_cast<char*>(position) + sizeof length, length);
    position += sizeof length + length + 1;
    return text;
}

bool HasRecord(FileList position)
{
    return !TakeText(position).empty();
}

bool IsShared(const std::string& path)
{
    base::RegistryKey::Value count;
    base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\SharedDLLs")
        .Read(path.c_str(), count);
    return std::ranges::any_of(count.data, [](uint8_t byte) { return byte != 0; });
}

/// Their records stay, because the other side walks the list by its lengths.
void BlankSharedFiles(FileList position)
{
    while (HasRecord(position)) {
        const std::span name = TakeText(position), folder = TakeText(position);
        if (IsShared(JoinPath(base::TextIn(folder), base::TextIn(name)))) {
            std::ranges::fill(name, '\0');
            std::ranges::fill(folder, '\0');
        }
    }
}

void SaveSettings(const OldClientLibrary& oldClient, const std::string& configuration)
{
    Require(oldClient.regToIni(), IDS_UPDATE_FAILED);
    base::ProfileFile(JoinPath(ClientFolder(), "reg.ini"))
        .Write("Client", "VConfig", configuration == kNoConfiguration ? "None" : configuration);
}

FileList ObsoleteFiles(const OldClientLibrary& oldClient, const NewClientLibrary& newClient)
{
    const FileList oldFiles = oldClient.getOldFileList();
    const FileList obsolete = oldFiles ? newClient.compareFileList(oldFiles) : nullptr;
    Require(obsolete, IDS_UPDATE_FAILED);
    BlankSharedFiles(obsolete);
    return obsolete;
}

} // namespace

void RequireRoomFor(const std::string& source)
{
    const uint64_t need = 2 * SizeOfClient(source);
    if (need == 0)
        throw Failure{Text(IDS_CLIENT_NOT_FOUND, source.c_str())};
    if (const uint64_t room = FreeSpace(); room < need)
        throw Failure{Text(IDS_NO_SPACE, need, room)};
}

void ReplaceClient(const REV_LIST_ENTRY& chosen, uint32_t installedRevision, bool logOutEarly)
{
    const std::string source = chosen.Source();
    const bool isUpgrade = IsUpgrade(chosen, installedRevision);
    const OldClientLibrary oldClient;
    const NewClientLibrary newClient(source);
    Require(newClient.createConnection(ClientFolder().c_str()), IDS_THUNKS_DAMAGED);
    const base::ScopeExit cleanUp([&] { newClient.cleanUp(); });

    Require(newClient.copyOrvexFiles(source.c_str(), installedRevision, isUpgrade), IDS_NOT_COPIED);
    if (logOutEarly)
        VevPcLogout();
    SaveSettings(oldClient, chosen.configuration);
    const FileList obsolete = ObsoleteFiles(oldClient, newClient);

    // From here on there is no way back.
    Require(oldClient.removeOldClient(), IDS_NOT_REMOVED);
    Require(newClient.installNewClient(), IDS_NOT_INSTALLED);
    Require(newClient.copyFilesFromTmpToDest(isUpgrade), IDS_NOT_MOVED);
    if (HasRecord(obsolete))
        newClient.deleteFiles(obsolete);
    if (!newClient.iniToReg())
        ShowError(Text(IDS_NOT_RESTORED));
}

} // namespace update
