// Moves the files from the diskettes into their destinations. Each is unpacked under a temporary name and then
// renamed, so whatever happens, an existing file is either as it was or wholly replaced.
#pragma once

#include "installer/archive/multi_file.h"
#include "installer/engine/install_profile.h"

namespace installer {

/// What a copy run shows to the user, and asks.
class CopyObserver {
public:
    virtual void OnEntry(const std::string& name) = 0;
    /// Before each member and after each block. False cancels the run.
    virtual bool OnProgress(uint32_t position, const CInstallPath& destination) = 0;
    /// True once `file` exists; false cancels the run.
    virtual bool AskForDiskette(int number, const CInstallPath& file) = 0;
    /// True goes on with the next entry; false cancels the run.
    virtual bool AskToContinue(const std::string& entryName, const CXException& failure) = 0;

protected:
    ~CopyObserver() = default;
};

class FileEngine {
public:
    /// The profile's destinations are resolved. Its targets learn where their programs went.
    FileEngine(InstallProfile& profile, CInstallPath sourceDirectory, CInstallPath log, CopyObserver& observer);

    /// Installs the entries of the selected groups. False when it was cancelled; else the profile's WriteLog must
    /// follow. Throws when the log cannot be written.
    bool CopyRun();

private:
    class Source;

    void InstallEntry(const CInstallEntry& entry);
    void InstallMember(Source& source, CMultiFileEntry& member, const std::string& group);
    int16_t ChooseDestination(int16_t wanted, const std::string& name) const;
    void Log(const std::string& group, const LoggedFile& file) const;
    /// The path of a file on a diskette, for which the user may have to be asked. Throws when the user gives up.
    CInstallPath FindDiskette(const std::string& name, int number);
    bool FindDisketteDirectory(const std::string& name, int number);
    void ReportProgress(uint32_t doneOfMember = 0);

    InstallProfile& m_profile;
    CInstallPath m_sourceDirectory;
    UninstallLog m_log;
    CopyObserver& m_observer;
    /// The bytes of the entries and members that are done.
    uint32_t m_progressBase = 0;
    CInstallPath m_destinationFile;
    bool m_cancelled = false;
};

} // namespace installer
