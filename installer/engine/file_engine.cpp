#include "installer/engine/file_engine.h"

#include "installer/engine/file_version.h"
#include "installer/engine/registration.h"
#include "installer/engine/restart.h"
#include "platform/base/files.h"
#include "platform/base/scope_exit.h"

#include <cstdlib>

namespace installer {
namespace {

bool IsInUse(DWORD error)
{
    // That is also the answer for a program that runs.
    return error == ERROR_SHARING_VIOLATION || error == ERROR_LOCK_VIOLATION || error == ERROR_USER_MAPPED_FILE ||
           error == ERROR_ACCESS_DENIED;
}

/// Sets the flags of `file`. With neither set, the existing file has won and the temporary one is still there.
void PlaceFile(const CInstallPath& temporary, const CInstallPath& target, LoggedFile& file)
{
    if (!base::FileExists(target.Text())) {
        if (!temporary.Rename(target))
            ThrowLastFileError();
        file.placed = true;
        return;
    }
    if (!Supersedes(temporary, target))
        return;

    const DWORD attributes = GetFileAttributesA(target.c_str());
    SetFileAttributesA(target.c_str(), attributes & ~FILE_ATTRIBUTE_READONLY);
    base::ScopeExit restore([&] { SetFileAttributesA(target.c_str(), attributes); });
    if (temporary.Replace(target))
        file.placed = true;
    else if (IsInUse(GetLastError()))
        ReplaceAtRestart(temporary, target);
    else
        ThrowLastFileError();
    restore.Dismiss();
    file.replacing = true;
}

} // namespace

/// The file of an entry, which reports its progress and, when it is an archive, finds its further volumes.
class FileEngine::Source : public CMultiFile {
public:
    Source(FileEngine& engine, const CMultiFileEntry& member, int diskette)
        : m_engine(engine), m_member(member), m_diskette(diskette)
    {
    }

private:
    void OnBlock() override
    {
        m_engine.ReportProgress(m_member.IsOpen() ? m_member.WriteCount() : 0);
        if (m_engine.m_cancelled)
            Abort();
    }

    bool OnLimit() override
    {
        if (!IsContinued())
            return true;
        if (m_engine.m_cancelled)
            throw CXUserException();
        const std::string name = IncrementName(base::FileNameOf(GetPathName()));
        Close();
        OpenArchive(m_engine.FindDiskette(name, ++m_diskette).Text());
        return false;
    }

    FileEngine& m_engine;
    const CMultiFileEntry& m_member;
    int m_diskette;
};

FileEngine::FileEngine(InstallProfile& profile, CInstallPath sourceDirectory, CInstallPath log, CopyObserver& observer)
    : m_profile(profile), m_sourceDirectory(std::move(sourceDirectory)), m_log(std::move(log)), m_observer(observer)
{
}

bool FileEngine::CopyRun()
{
    // Even a run that is cancelled can then be removed again.
    m_profile.WriteLog(m_log.File());
    for (const CInstallEntry& entry : m_profile.entries) {
        if (!m_profile.IsSelected(entry))
            continue;
        m_observer.OnEntry(entry.name);
        try {
            InstallEntry(entry);
        } catch (const CXUserException&) {
            return false;
        } catch (...) {
            if (m_cancelled || !m_observer.AskToContinue(entry.name, MakeInstallerException()))
                return false;
        }
        if (m_cancelled)
            return false;
    }
    return true;
}

void FileEngine::InstallEntry(const CInstallEntry& entry)
{
    const CInstallPath path = FindDiskette(entry.name, entry.diskette);
    CMultiFileEntry member;
    Source source(*this, member, entry.diskette);

    if (entry.kind == CInstallEntry::kArchive) {
        source.OpenArchive(path.Text());
        while (source.NextEntry(member) && !m_cancelled)
            InstallMember(source, member, entry.group);
    } else if (entry.kind == CInstallEntry::kSingleFile && entry.destination != kNoDestination) {
        source.OpenForRead(path.Text());
        member.SetFromFile(path.Text());
        member.header.destination = entry.destination;
        InstallMember(source, member, entry.group);
    } else {
        m_progressBase += entry.size;
        ReportProgress();
    }
}

void FileEngine::InstallMember(Source& source, CMultiFileEntry& member, const std::string& group)
{
    const base::ScopeExit advance([&] { m_progressBase += member.header.fileSize; });
    if (member.header.destination == kNoDestination)
        return ReportProgress();

    LoggedFile file{member.FileName()};
    file.destination = ChooseDestination(member.header.destination, file.name);
    const CInstallPath directory = m_profile.PathOf(file.destination);
    if (directory.IsEmpty())
        throw CInstallProfileException(CInstallProfileException::kUnresolvedDestination);
    const CInstallPath target = directory / file.name;
    m_destinationFile = target;
    ReportProgress();
    if (m_cancelled)
        return;

    directory.CreateDirectoryOrThrow();
    CInstallPath temporary = target;
    if (!temporary.MakeUniqueName())
        ThrowLastFileError();
    base::ScopeExit discard([&] { temporary.Delete(); });
    member.SetOutputPath(temporary.Text());
    source.Extract(member);

    PlaceFile(temporary, target, file);
    const bool isDelayed = file.replacing && !file.placed;
    if (file.IsOurs())
        discard.Dismiss();
    else
        file = m_log.Find(group, file);

    const bool isCounted = file.destination == kSystemDestination;
    if (member.header.destination == kSystemDestination && !isCounted) {
        // A library that other programs may use, as in the System directory, but without a count.
        file.placed = file.replacing = false;
    } else if (isDelayed && !isCounted) {
        // Else a removal before the restart would let the new file come into place after it.
        Log(group, {temporary.GetFileName(), file.destination, /*placed*/ true});
    }
    Log(group, file);

    if (file.destination == kSystemDestination)
        CSharedDllCount(target).Increment();
    if (const auto item = m_profile.targets.find(base::ToLower(file.name)); item != m_profile.targets.end())
        item->second.programPath = target.Text();
}

/// Programs find a file in the Windows directory as well as in the System directory, so it stays in whichever has it.
int16_t FileEngine::ChooseDestination(int16_t wanted, const std::string& name) const
{
    if (wanted == kWindowsDestination || wanted == kSystemDestination) {
        for (const int16_t candidate : {wanted, kWindowsDestination, kSystemDestination}) {
            if (base::FileExists((m_profile.PathOf(candidate) / name).Text()))
                return candidate;
        }
    }
    return wanted;
}

void FileEngine::Log(const std::string& group, const LoggedFile& file) const
{
    if (!m_log.Add(group, file))
        ThrowLastFileError();
}

CInstallPath FileEngine::FindDiskette(const std::string& name, int number)
{
    // An empty drive is what is expected here, and nothing for Windows to show a box about.
    const base::ScopeExit restoreMode([mode = SetErrorMode(SEM_FAILCRITICALERRORS)] { SetErrorMode(mode); });
    if (!(m_sourceDirectory / name).Exists() && !FindDisketteDirectory(name, number) &&
        !m_observer.AskForDiskette(number, m_sourceDirectory / name))
        throw CXUserException();
    return m_sourceDirectory / name;
}

/// Copies of the diskettes may stand side by side, as DISK01, DISK02 and so on.
bool FileEngine::FindDisketteDirectory(const std::string& name, int number)
{
    constexpr size_t kDigits = 2;
    CInstallPath directory = m_sourceDirectory;
    const std::string level = directory.GoUp();
    if (level.size() <= kDigits || std::atoi(&level[level.size() - kDigits]) == 0)
        return false;
    directory.AppendDirectory(level.substr(0, level.size() - kDigits) + base::Format("%02d", number));
    if (!(directory / name).Exists())
        return false;
    m_sourceDirectory = directory;
    return true;
}

void FileEngine::ReportProgress(uint32_t doneOfMember)
{
    m_cancelled = m_cancelled || !m_observer.OnProgress(m_progressBase + doneOfMember, m_destinationFile);
}

} // namespace installer
