// What logout expects of its resource library, in any language.
#pragma once

// The code and the library must agree on these numbers. Equal numbers are fine across types, as
// with icon 1 and string 1.
#define IDI_LOGOUT 1

#define IDD_STATUS 900
#define IDC_STATUS 901

#define IDD_BUSY_DRIVES 100
#define IDC_DRIVES 102
#define IDC_HELP_BUTTON 103
#define IDC_SHOW_FILES 104

#define IDD_OPEN_FILES 200
#define IDC_FILES 201

#define IDS_CAPTION 1
#define IDS_NOBODY_LOGGED_IN 3
#define IDS_NO_STATUS_WINDOW 4
#define IDS_LOGGED_OUT 5
#define IDS_QUESTION 8
// This and the next text are titles, chosen by whether the drive has a letter.
#define IDS_FILES_ON_NETWORK 9
#define IDS_FILES_ON_DRIVE 10
#define IDS_FILES_UNKNOWN 11
#define IDS_ON_NETWORK_FILES 12
#define IDS_WINDOWS_LOGON 13
#define IDS_LOGOUT_FAILED 14
