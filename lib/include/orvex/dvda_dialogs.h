/* ORXSUP's windows over directory assistance: the dialogs that choose names, and the list box that they are built on.
 */
#pragma once

#include "orvex/dvda.h"

#include <windows.h>

VEV_BEGIN_DECLARATIONS

#define VEV_DVDA_UNREACHABLE (-1)
#define VEV_DVDA_SWITCHED_OFF (-2)

/**
 * Opens a session with the service that the user's profile entry !SetDVDA names, else with any unless the entry says
 * /noalt. Returns 0, VEV_DVDA_SWITCHED_OFF for /off, or VEV_DVDA_UNREACHABLE with `port` as it was. `*session` is the
 * caller's to end whenever it was set.
 */
int WINAPI VevGetDVDAService(VEV_DVDA_SESSION* session, VEV_PORT* port, char userName[VEV_NAME_SIZE],
                             char serviceName[VEV_NAME_SIZE]);

/** Edits the search list and the default service. Returns 1 when the list was changed and confirmed, else 0 or -1. */
int WINAPI ConfigureDVDASearch(HWND owner, const char* title);

/* The categories that a browse dialog offers */
#define VEV_BROWSE_USERS 0x01
#define VEV_BROWSE_NICKNAMES 0x02
#define VEV_BROWSE_LISTS 0x04
#define VEV_BROWSE_PRINT_SERVICES 0x08
#define VEV_BROWSE_FILE_SERVICES 0x10
#define VEV_BROWSE_ALL_SERVICES 0x20

#define VEV_BROWSE_NAME_SIZE 256

/**
 * Lets the user choose or type one name. `*selected` becomes 1 when they confirmed `name`, else 0. Returns 0, or
 * 0xFFFF when the dialog cannot be shown.
 */
WORD WINAPI VevDlgDvdaSelectNew(VEV_DVDA_SESSION session, HWND owner, WORD categories, const char* title, int* selected,
                                char name[VEV_BROWSE_NAME_SIZE]);

/** The parameter of BrowseDlgProc. */
typedef struct VEV_BROWSE_RECORD {
    uint32_t multiple; /**< nonzero with the template "MultiSelDlg" */
    uint16_t categories;
    const char* title;
    const char* chosenLabel; /**< multiple selection: stands above the chosen names */
    int* selected;
    char* names;        /**< VEV_BROWSE_NAME_SIZE bytes; multiple selection: in and out, separated by CR LF */
    uint32_t namesSize; /**< multiple selection only */
    VEV_DVDA_SESSION session;
} VEV_BROWSE_RECORD;
VEV_ASSERT_SIZE(VEV_BROWSE_RECORD, 30);

/* For hosts that show the templates of the resource library themselves. */

/** "SingleSelDlg" and "MultiSelDlg"; the parameter is a VEV_BROWSE_RECORD. */
INT_PTR CALLBACK BrowseDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);
/** "SubsetDlg"; the parameter of this and the next three is the browse dialog's list box. */
INT_PTR CALLBACK SubsetDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);
/** "AttrInfoDlg", owned by the browse dialog. */
INT_PTR CALLBACK AttrInfoDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);
/** "AttrFindDlg", owned by the browse dialog. */
INT_PTR CALLBACK AttrFindDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);
/** "AttrSrchDlg", owned by "AttrFindDlg". */
INT_PTR CALLBACK AttrSearchDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);

/**
 * A window class for dialog templates: a list of any length, of which only the names near the caret are fetched. Give
 * it a session and a category, then activate it. The session must outlive it.
 */
#define VEV_DVDA_LIST_CLASS "DVDALISTBOX"
/** The procedure of that class. */
LRESULT CALLBACK DVDAListBox_WndProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

/* Styles */
#define DLS_MULTIPLE 0x0002
#define DLS_NOINTEGRALHEIGHT 0x0004

/* Modes */
#define DL_MODE_EMPTY 0
#define DL_MODE_NAMES 1 /**< for a service that knows no attributes */
#define DL_MODE_DATA 2
#define DL_MODE_INDEX 3 /**< lists the values of an attribute */

/** The answer to a request that does not fit the mode, or that asks for what is not there. */
#define DL_ERROR (-2)

/*
 * Messages. Texts and records go in lParam, numbers and the session in wParam. A query is a VEV_DVDA_ATTR_SEL and an
 * item a VEV_DVDA_RESULT, each followed by the texts that it points to. The returned attribute is the first 14 bytes
 * of a VEV_DVDA_ATTR_LIST. Whatever changes the query reloads the list.
 */
#define DLM_ADDCHOSEN (WM_USER + 1)
#define DLM_REMOVECHOSEN (WM_USER + 2)
#define DLM_GETMODE (WM_USER + 3)
#define DLM_GETCARETTEXT (WM_USER + 4)
#define DLM_GETCARETTEXTLEN (WM_USER + 5)
#define DLM_GETITEM (WM_USER + 6)
#define DLM_GETITEMSIZE (WM_USER + 7) /**< 0 without a caret */
#define DLM_GETQUERY (WM_USER + 8)
#define DLM_GETQUERYSIZE (WM_USER + 9)
#define DLM_SETQUERY (WM_USER + 10)
#define DLM_GETCATEGORY (WM_USER + 11)
#define DLM_SETCATEGORY (WM_USER + 12)
#define DLM_GETSTATUS (WM_USER + 13)
#define DLM_GETRETURNED (WM_USER + 14)
#define DLM_SETRETURNED (WM_USER + 15)
#define DLM_GETPREFIX (WM_USER + 16)
#define DLM_GETPREFIXLEN (WM_USER + 17)
#define DLM_SETPREFIX (WM_USER + 18)
#define DLM_GETCHOSENCOUNT (WM_USER + 19)
#define DLM_GETCHOSEN (WM_USER + 20) /**< index 0 is the latest */
#define DLM_GETCHOSENLEN (WM_USER + 21)
#define DLM_GETSESSION (WM_USER + 22)
#define DLM_SETSESSION (WM_USER + 23)
#define DLM_GETACTIVE (WM_USER + 24)
#define DLM_SETACTIVE (WM_USER + 25)
#define DLM_CLEARCHOSEN (WM_USER + 26)
#define DLM_GETVERSION (WM_USER + 27) /**< always 16 */
#define DLM_SETMODE (WM_USER + 28)

/* Notifications, by WM_COMMAND */
#define DLN_CARETCHANGE 1 /**< also after a reload */
#define DLN_DBLCLK 2
#define DLN_ERRSPACE 3
#define DLN_FAILED 4 /**< DLM_GETSTATUS says why */
#define DLN_KILLFOCUS 5
#define DLN_SETFOCUS 6
#define DLN_PREFIXCHANGE 7
#define DLN_CHOSENCHANGE 8

VEV_END_DECLARATIONS
