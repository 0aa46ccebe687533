// The exports of REVTHUNK32 and OLDREVRM32, which hand the work on to 16-bit libraries.
#pragma once

#include <windows.h>

#include <cstdint>

/// A list of files belongs to the 16-bit side, and is null after a failure. Each record is a 16-bit length, a name and
/// a NUL, then the same for its directory; a name's length of zero ends the list.
using FileList = uint8_t*;

extern "C" {

// REVTHUNK32, which comes with the new client
/// Must succeed before any other is called. `folder` holds both halves of the thunk.
BOOL WINAPI CreateConnection(const char* folder);
/// Copies the new client into the temporary folder, backs its files up there and stamps them.
BOOL WINAPI CopyOrvexFiles32Call(const char* source, DWORD installedRevision, BOOL isUpgrade);
/// The files of the old client that the new one no longer has.
FileList WINAPI CompareFileList32Call(FileList oldFiles);
BOOL WINAPI InstallNewClient32Call();
BOOL WINAPI CopyFilesFromTmpToDest32Call(BOOL isUpgrade);
/// Passes over records whose texts are blanked.
BOOL WINAPI DeleteFiles32Call(FileList files);
BOOL WINAPI IniToReg32Call();
BOOL WINAPI CleanUp32Call();

// OLDREVRM32, which came with the old one
FileList WINAPI GetOldFileList32Call();
/// Saves the settings in the client folder's reg.ini.
BOOL WINAPI RegToIni32Call();
BOOL WINAPI RemoveOldClient32Call();
}
