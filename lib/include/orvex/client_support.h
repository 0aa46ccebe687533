/*
 * ORXSUP, the dialog routines that the client's programs share. It loads its own resource library, and refuses to load
 * while setup is replacing files. Its list box and the dialogs around it are in orvex/dvda_dialogs.h.
 */
#pragma once

#include "orvex/types.h"

#include <time.h>
#include <windows.h>

VEV_BEGIN_DECLARATIONS

#define VEV_SUPPORT_LIBRARY "orxsup32.dll"

/*
 * Message boxes. They return what MessageBox does, or 0 when memory has run out. Formats are those of wsprintf, and
 * a missing string resource reads as empty.
 */

/** Shows two strings of `module`. */
int WINAPI IDMessageBox(HINSTANCE module, HWND owner, UINT textId, UINT captionId, UINT type);
/** The same, with the text as a format. */
int __cdecl IDMessageBoxf(HINSTANCE module, HWND owner, UINT formatId, UINT captionId, UINT type, ...);
/** The same, with a literal format and caption. */
int __cdecl MessageBoxf(HWND owner, const char* format, const char* caption, UINT type, ...);
/** IDMessageBox, with the low 16 bits of `errorCode` below the text. */
int WINAPI IDErrorMessageBox(HINSTANCE module, HWND owner, DWORD errorCode, UINT textId, UINT captionId, UINT type);
/** The same, with the text as a format. */
int __cdecl IDErrorMessageBoxf(HINSTANCE module, HWND owner, DWORD errorCode, UINT formatId, UINT captionId, UINT type,
                               ...);

/** Fills a string resource as a format, cut to `outSize` bytes. Returns the length; 0 when the string is missing. */
int __cdecl LoadStringf(HINSTANCE module, UINT stringId, char* out, int outSize, ...);
/** Fills the placeholders in a control's present text. */
void __cdecl SetDlgItemTextf(HWND dialog, int itemId, ...);

/* Placement. A window keeps its size and is not repainted. */

/** Centres a window on the screen. */
BOOL WINAPI CenterWindowOnScreen(HWND window);
/** Centres a window over `other`, else over its parent, else on the screen, and never leaves the screen. */
BOOL WINAPI CenterWindowOnWindow(HWND window, HWND other);
/** Puts a dialog a little below and to the right of its parent's corner. */
BOOL WINAPI PositionDialog(HWND dialog);
/** Puts a dialog below its parent's caption, `offset` pixels to the left of the parent's right edge. */
BOOL WINAPI PositionDialogRight(HWND dialog, int offset);

/** Zeroed, moveable global memory that is locked already; null when there is none. */
void* WINAPI GlobalAllocLocked(DWORD bytes);
/** Frees what GlobalAllocLocked gave. Returns null, or the handle when it could not be freed. */
HGLOBAL WINAPI GlobalFreeLocked(void* memory);

/** Reads "true", "yes" or "1", and "false", "no" or "0", in any case. Anything else gives `fallback`. */
BOOL WINAPI GetPrivateProfileBool(const char* section, const char* key, BOOL fallback, const char* iniFile);
/** Writes "1" or "0". */
BOOL WINAPI WritePrivateProfileBool(const char* section, const char* key, BOOL value, const char* iniFile);

/** Whether a directory name has all three parts. */
BOOL WINAPI IsDvNameComplete(const char* name);
/** Whether a directory name holds "*" or "?". */
BOOL WINAPI IsDvNamePattern(const char* name);

/** Does nothing and returns 0; OrvexHelp finds help files by itself. */
int WINAPI FindHelpFile(HINSTANCE module, const char* fileName, char* path);

/* Dates and times, in the forms of [intl] in WIN.INI and with the names of the client's language. For one thread. */

/** The sizes of buffers that hold any time and any date. */
#define VEV_TIME_TEXT_SIZE 16
#define VEV_DATE_TEXT_SIZE 192

#define VEV_TIME_24_HOURS 0x1
#define VEV_TIME_NO_SECONDS 0x4
#define VEV_DATE_SHORT 0x1
#define VEV_DATE_NO_WEEKDAY 0x2

/** Reads the settings. Call it before formatting anything, and again when the user has changed them. */
int WINAPI TimeResetInternational(void);
/** Words a time and returns `out`. */
char* WINAPI TimeFormatTime(char* out, const struct tm* time, UINT flags);
/** Words a date and returns `out`. */
char* WINAPI TimeFormatDate(char* out, const struct tm* time, UINT flags);
/** TimeFormatTime of the present local time. */
char* WINAPI TimeGetCurTime(char* out, UINT flags);
/** TimeFormatDate of today. */
char* WINAPI TimeGetCurDate(char* out, UINT flags);
/** The name of a day, 0 being Sunday. Returns its length; 0, with the buffer untouched, for no such day. */
int WINAPI LoadDayString(int day, BOOL abbreviated, char* buffer, int size);
/** The same for a month, 0 being January. */
int WINAPI LoadMonthString(int month, BOOL abbreviated, char* buffer, int size);

/** A window class for dialog templates: two arrows, which notify by WM_COMMAND for as long as one is held. */
#define VEV_SPIN_BUTTON_CLASS "TOLSPINBUTTON"
#define VEV_SPIN_UP 1
#define VEV_SPIN_DOWN 2

/** Lets the user say how network messages pop up. Returns 0 after Cancel, else the thread's last error. */
DWORD WINAPI SetPopupOptions(HWND owner);
/**
 * Shows the version record of `programModule`, and the language of `secondModule`, usually its resource library.
 * Returns 1, or -1 when the dialog cannot be shown.
 */
int WINAPI AboutBox(HWND owner, HINSTANCE programModule, HINSTANCE secondModule, HICON icon);

VEV_END_DECLARATIONS
