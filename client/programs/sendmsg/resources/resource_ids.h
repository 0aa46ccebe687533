// What SENDMSG expects of its resource library, in any language.
#pragma once

// The dialog "SendDlg"
#define IDC_RECIPIENT 102
#define IDC_TEXT 105
#define IDC_SEND_HELP 107
#define IDC_BROWSE 109
#define IDC_PROGRESS 110

#define IDS_SEND_CAPTION 0
#define IDS_NO_MEMORY 1
#define IDS_BAD_FULL_NAME 4
#define IDS_BAD_SHORT_NAME 5
#define IDS_NO_MATCH 6
#define IDS_EMPTY_LIST 7
#define IDS_READY 8
#define IDS_SENT 9
#define IDS_ADDED 10
#define IDS_BROWSE_TITLE 11
#define IDS_NO_ASSISTANCE 15
#define IDS_SEARCH_FAILED 16
#define IDS_BROWSE_FAILED 17
#define IDS_NOT_LOGGED_ON 18
#define IDS_NO_SESSION 19
#define IDS_NOT_SENT 20
#define IDS_NOT_SENT_GO_ON 21
