/*
 * ORXSETUP, which knows the client's registry keys and files. Programs link it as ORXCLI; the file is installed under
 * both names, and each copy that a process loads has settings of its own. Owner windows may be null.
 */
#pragma once

#include "orvex/types.h"

#include <windows.h>

VEV_BEGIN_DECLARATIONS

#define VEV_SETUP_LIBRARY "orxsetup.dll"
#define VEV_LOCATION_NAME_SIZE 32
#define VEV_CLIENT_VERSION_SIZE 24

/* Registry tables. These functions return Win32 errors. */

/** A row of a table of values; a null name ends the table. */
typedef struct VEV_REG_VALUE {
    const char* name;
    DWORD type;
    void* data;
    DWORD length; /**< the bytes to write, or the size of the buffer to read into; a read leaves it as it is */
} VEV_REG_VALUE;
VEV_ASSERT_SIZE(VEV_REG_VALUE, 16);

/** Writes a table, creating the key. Without `overwrite` an existing key is left alone: ERROR_FILE_EXISTS. */
LONG WINAPI RegistryConfigureKey(HKEY root, const char* subkey, const VEV_REG_VALUE* table, BOOL overwrite);
/** The same for one row. */
LONG WINAPI RegistryConfigureSingleKey(HKEY root, const char* subkey, const VEV_REG_VALUE* entry, BOOL overwrite);
/**
 * Reads a table. A string that cannot be read becomes empty, a number stays. Returns the error of opening the key,
 * else 0 when the last row was read and 1 when it was not.
 */
LONG WINAPI RegistryReadKey(HKEY root, const char* subkey, const VEV_REG_VALUE* table);
/** The same for one row. */
LONG WINAPI RegistryReadSingleKey(HKEY root, const char* subkey, const VEV_REG_VALUE* entry);
/** Deletes a key that has no subkeys. */
LONG WINAPI RegistryDeleteKey(HKEY root, const char* subkey);
/** Deletes a table's values, and returns the result for the last. */
LONG WINAPI RegistryDeleteValues(HKEY root, const char* subkey, const VEV_REG_VALUE* table);

/* The installed client */

/** The client's home directory, in MAX_PATH bytes; false when there is none. */
BOOL WINAPI VevSetupGetHomeDirectory(char* path);
/** The installed version, as major * 10000 + minor * 100 + build; 0 when unknown. */
DWORD WINAPI GetClientVersion(void);
/** The version of the install set in the current directory. */
DWORD WINAPI GetIniVersion(void);
/** "7.06(0)" for 70650, "7.06 (Beta-49)" for 70649, in VEV_CLIENT_VERSION_SIZE bytes. Returns the length. */
int WINAPI VersionToString(DWORD version, char* text);
/** The names of the installed patches as a multi-string. Returns a Win32 error. */
LONG WINAPI GetPatchList(char* buffer, DWORD size);
/** The groups in which login looks for a bare user name, as a multi-string; false when none could be read. */
BOOL WINAPI VevGetLoginSearchList(char* buffer, DWORD size);
/** Whether the user may manage this machine's services. */
BOOL WINAPI IsUserWorkstationAdministrator(void);
/** The revision of the directory service that runs on this machine; 0 when there is none. */
DWORD WINAPI IsMachineDV4NTServer(void);
/** The user's location, "USA" by default, in VEV_LOCATION_NAME_SIZE bytes. Returns a Win32 error. */
LONG WINAPI VevGetUserLocation(char* location);
/** Sets the user's location. Returns a Win32 error. */
LONG WINAPI VevSetUserLocation(const char* location);
/** Asks for a location. Returns 0, with `chosen` set when the user confirmed one, or IDCANCEL. */
int WINAPI VevSetupChooseUserLocation(HWND owner, BOOL setupMode, BOOL* chosen);
/** Registers the workstation's event sources anew. Returns a Win32 error. */
LONG WINAPI VevSetupInitEventLog(void);
/** Shows the job options of the print queues; IDOK when they were confirmed. */
int WINAPI VevSetupConfigurePrinters(HWND owner);

/*
 * Configuration areas. GetConfig loads an area's settings into the library, from the registry or else from the saved
 * ORVEX.INI, and may show its dialog; it returns IDOK, or IDCANCEL when the user cancelled. In setup mode it also
 * puts the area's files on the install list. SetConfig writes what was loaded, and with `full` also registers the
 * area's components. Unload removes them.
 */

/** The locations to install. */
int WINAPI VevSetupLocGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL fromRegistry, BOOL* fromIni);
int WINAPI VevSetupLocSetConfig(BOOL full);
int WINAPI VevSetupLocUnload(BOOL keep);
/** The transport. GetConfig returns the error of a registry key that cannot be read; SetConfig 2 without the right. */
int WINAPI VevSetupCommsGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL fromRegistry, BOOL* fromIni);
int WINAPI VevSetupCommsSetConfig(BOOL full);
int WINAPI VevSetupCommsUnload(BOOL keep);
/** The file redirector. */
int WINAPI VevSetupIfsGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL fromRegistry, BOOL* fromIni);
int WINAPI VevSetupIfsSetConfig(BOOL full);
int WINAPI VevSetupIfsUnload(BOOL keep);
/** The workstation service, the providers and the login. */
int WINAPI VevSetupWsGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL fromRegistry, BOOL* fromIni);
int WINAPI VevSetupWsSetConfig(BOOL full);
int WINAPI VevSetupWsUnload(BOOL keep);
/** The computer's name and groups. */
int WINAPI VevSetupCpnGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL fromRegistry, BOOL* fromIni);
int WINAPI VevSetupCpnSetConfig(BOOL full);
int WINAPI VevSetupCpnUnload(BOOL keep);
/** The revisions by which the client chooses its file service. */
int WINAPI VevSetupFileServiceGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL fromRegistry, BOOL* fromIni);
int WINAPI VevSetupFileServiceSetConfig(BOOL full);

/** Loads all areas in order, up to the first that does not return IDOK, and then offers the optional components. */
int WINAPI VevSetupGetConfig(HWND owner, BOOL showDialogs, BOOL setupMode, BOOL fromRegistry, BOOL* fromIni);
/** Records the home directory and writes all areas. */
int WINAPI VevSetupSetConfig(BOOL full, BOOL skipBindingReview);
/** Saves the registry's settings into the home directory's ORVEX.INI, for the next installation. */
int WINAPI VevSetupQueryConfig(void);
/** Unregisters all areas. `keep` spares the program group and the transport's service, and while setup runs also what
 * the next version registers again. */
int WINAPI VevSetupUnload(BOOL keep);
/** Stops the client's services: 1 when done or none is installed, 2 when one did not stop. */
int WINAPI VevSetupClose(void);

/* Installing */

/** Records the install path, asked for or else the home directory: IDOK, or IDCANCEL when there is none. */
int WINAPI VevSetupChoosePath(HWND owner, BOOL showDialog);
/** The recorded install path, in MAX_PATH bytes; false when there is none. */
BOOL WINAPI VevSetupReturnPath(char* path);
/** Copies the setup programs to the local disk, unless the set has one disk and `force` is off. False on failure. */
BOOL WINAPI VevSetupInstallBegin(HWND owner, BOOL force, BOOL* copied);
/** Removes those copies and what the registry holds for the run of setup. */
BOOL WINAPI VevSetupInstallCleanup(void);
/** Asks for a disk until it is in the drive; false when the user gives up. */
BOOL WINAPI VevSetupInsertDisk(HWND owner, int disk);
/** Copies the install list under temporary names. False when it is empty, a copy failed or the user stopped. */
BOOL WINAPI VevSetupCopyFiles(HWND owner);
/** Deletes the temporary copies and the folders that they leave empty. */
BOOL WINAPI VevSetupRemoveTempFiles(void);
/** Renames the temporary copies into place, at the next restart if need be, and records them for removal. */
BOOL WINAPI VevSetupNameFiles(DWORD unused);
/** Removes the recorded files and folders; false when none are. `force` also takes those that a server shares. */
BOOL WINAPI VevSetupDeleteFiles(BOOL force);
/** Removes the folders that could not be removed earlier; true when all went. */
BOOL WINAPI RemoveTrashList(DWORD unused);
/** Restarts the machine. */
BOOL WINAPI VevSetupBootSystem(void);

/* Procedures for the network setup of Windows NT. They ignore their arguments and return 1. */

/** Shows and stores the transport's settings; `result` is "0" when they were confirmed, else "1". */
BOOL WINAPI VevConfigOrvexTransport(DWORD count, char** arguments, const char** result);
/** Binds the transport to exactly one adapter. */
BOOL WINAPI VevBindingsReview(DWORD count, char** arguments, const char** result);

/** Moves a window to the middle of the screen. */
BOOL WINAPI CenterWindowOnScreen(HWND window);
/** Moves a window to the middle of another, by default its parent, and keeps it on the screen. */
BOOL WINAPI CenterWindowOnWindow(HWND window, HWND other);

/** These two do nothing; older programs still call them. */
int WINAPI VevSetupOem(void);
int WINAPI VevWorkstationInit(void);

VEV_END_DECLARATIONS
