/* ORXCMN, which every program of the client links: language resources, help, the event log and other programs. */
#pragma once

#include "orvex/types.h"

#include <windows.h>

VEV_BEGIN_DECLARATIONS

#define VEV_COMMON_LIBRARY "orxcmn.dll"

/** While a semaphore of this name exists, setup is replacing the client's files. */
#define VEV_LIBRARY_LOAD_LOCK "VevLibraryLoadLocked"

/** Window classes for dialog templates: the upright logo, 91 by 234 pixels, and the title, 325 by 78. */
#define VEV_LOGO_CLASS "ORVEXLOGO"
#define VEV_TITLE_CLASS "TOLTITLE"

/** The event source of the client, and the ids that its message file words. */
#define VEV_EVENT_SOURCE "OrvexWorkstation"
#define VEV_EVENT_STATUS 0x00000001u
#define VEV_EVENT_PRINT_ERROR 0xC0000002u
#define VEV_EVENT_SERVICE_ERROR 0xC0000003u
#define VEV_EVENT_FUNCTION_ERROR 0xC0000005u
#define VEV_EVENT_REGISTRATION_ERROR 0xC0000006u

/**
 * Loads a library from the folder of the user's language. When it is not there the user is asked for another folder;
 * null when they give up. Free it with FreeLibrary.
 */
HMODULE WINAPI LoadResourceLibrary(const char* fileName);
/**
 * The folder of the user's language, without a final backslash. `size` gives the buffer's size and gets that of the
 * home directory's name. False, with an empty buffer, when no client is installed or the folder does not fit.
 */
BOOL WINAPI GetOrvexResourcePath(char* buffer, DWORD* size);
/** False while setup is replacing files; a library then refuses to load. The name is not used. */
BOOL WINAPI VevIsLibraryLoadAllowed(const char* libraryName);

/** WinHelp on a file of the language's folder. The name may end with ">window". */
BOOL WINAPI OrvexHelp(HWND owner, const char* helpFile, UINT command, DWORD data);
/** Shows one topic of a help file. */
BOOL WINAPI OrvexHelpContext(HWND owner, const char* helpFile, DWORD contextId);
/** Tells WinHelp that the owner has finished with a help file. */
BOOL WINAPI OrvexHelpQuit(HWND owner, const char* helpFile);

/** Writes an information event. */
void WINAPI OrvexLogInformation(DWORD eventId, const char* text);
/** Writes an error event. Its arguments are in the other order. */
void WINAPI OrvexLogError(const char* text, DWORD eventId);

/**
 * Windows NT only. Starts a program, in its own folder unless another is given. `commandLine` is passed as the whole
 * command line: no program name is put in front. Returns the Win32 error of the start, else the program's exit code
 * when `wait` is set, else 0.
 */
DWORD WINAPI SpawnProgram(const char* programPath, const char* commandLine, const char* workingDirectory, BOOL hidden,
                          BOOL wait);
/**
 * Windows NT only. The Win32 error for a status of the network, which also becomes the thread's last error. With
 * FunctionErrors set under [EventLog] in ORVEX.INI it logs `text` and the status.
 */
DWORD WINAPI OrvexTranslateError(VEV_STATUS status, const char* text);

/** What the client's libraries do when they are loaded and freed. Each acts only on its own module's handle. */
BOOL WINAPI DLLEntryPoint(HINSTANCE instance, DWORD reason, void* reserved);

VEV_END_DECLARATIONS
