// What the two 16-bit libraries do for their 32-bit halves. Connecting a thunk fills its table.
#pragma once

#include "setup/update/thunk_calls.h"

namespace update {

/// A 16:16 pointer, which MapSL makes flat.
enum class SegmentedPointer : uint32_t {
};

/// REVTHUNK16
struct NewClientPartner {
    BOOL(WINAPI* copyOrvexFiles)(const char* source, DWORD installedRevision, BOOL isUpgrade);
    SegmentedPointer(WINAPI* compareFileList)(FileList oldFiles);
    BOOL(WINAPI* deleteFiles)(FileList files);
    BOOL(WINAPI* copyFilesFromTmpToDest)(BOOL isUpgrade);
    BOOL(WINAPI* installNewClient)();
    BOOL(WINAPI* iniToReg)();
    BOOL(WINAPI* cleanUp)();
};

/// OLDREVRM16
struct OldClientPartner {
    SegmentedPointer(WINAPI* getOldFileList)();
    BOOL(WINAPI* regToIni)();
    BOOL(WINAPI* removeOldClient)();
};

/// What ThunkConnect32 is given. The 16-bit half exports its counterpart.
struct ThunkData {
    /// Halves whose tables differ do not connect.
    uint32_t tableSize;
    void* table;
    /// For ThunkConnect32 to use.
    void* connection;
};

} // namespace update
