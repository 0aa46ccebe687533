// The texts and dialogs of ORXNETR, which serves both builds of the provider.
#pragma once

#define IDS_NO_ASSISTANCE 3
#define IDS_ASSISTANCE_FAILED 4
#define IDS_CAPTION 5
#define IDS_SERVICE_NOT_STARTED 6
#define IDS_PASSWORD_EXPIRING 7
#define IDS_LOGON_RESTRICTED 8
#define IDS_LOGON_REFUSED_FOR 9
#define IDS_LOGON_FAILED 10
#define IDS_VERSION 12
#define IDS_LOGON_REFUSED 14
#define IDS_USE_FULL_NAME 15
#define IDS_SEARCH_PATTERNS 16
#define IDS_FORMER_USER 17

#define IDD_LOGON 101
#define IDC_USER 1001
#define IDC_PASSWORD 1002
#define IDC_VERSION 1003

#define IDD_LOGGING_ON 1000
