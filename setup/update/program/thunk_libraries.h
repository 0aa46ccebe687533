// The two thunk libraries, loaded and bound for as long as the objects live. The constructors throw Failure.
#pragma once

#include "platform/base/library.h"
#include "setup/update/thunk_calls.h"

namespace update {

/// OLDREVRM32, from the system directory.
class OldClientLibrary {
public:
    OldClientLibrary();

    decltype(&GetOldFileList32Call) getOldFileList;
    decltype(&RegToIni32Call) regToIni;
    decltype(&RemoveOldClient32Call) removeOldClient;

private:
    base::Library m_library;
};

/// REVTHUNK32. It is fetched from the new client's source, with its partner and their texts, and deleted after use.
class NewClientLibrary {
public:
    explicit NewClientLibrary(const std::string& source);

    decltype(&CreateConnection) createConnection;
    decltype(&CopyOrvexFiles32Call) copyOrvexFiles;
    decltype(&CompareFileList32Call) compareFileList;
    decltype(&InstallNewClient32Call) installNewClient;
    decltype(&CopyFilesFromTmpToDest32Call) copyFilesFromTmpToDest;
    decltype(&DeleteFiles32Call) deleteFiles;
    decltype(&IniToReg32Call) iniToReg;
    decltype(&CleanUp32Call) cleanUp;

private:
    struct Copies {
        ~Copies();
    };

    /// Goes after the library, and also when the constructor fails.
    Copies m_copies;
    base::Library m_library;
};

} // namespace update
