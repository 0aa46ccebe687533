// The ids of ORXCMN's own resources. They are English in every installation: they serve when no others can be had.
#pragma once

#define IDD_LOAD_FAILED 100
#define IDC_FILE_NAME 103
#define IDC_FAIL 104
#define IDC_RETRY 105
#define IDC_PATH 106
#define IDC_LOAD_HELP 108

#define IDI_LOAD_FAILED 101

#define IDB_LOGO 100
#define IDB_LOGO_16_COLORS 101
#define IDB_TITLE 102
#define IDB_TITLE_16_COLORS 103
