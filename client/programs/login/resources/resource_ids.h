// What login expects of its resource library, in any language.
#pragma once

// These numbers must match the ones built into the library. Icon 1 and string 1 do not clash,
// because Windows looks up each resource type separately.
#define IDI_LOGIN 1

#define IDC_HELP_BUTTON 3
#define IDC_USER 801

#define IDD_LOGIN 800
#define IDC_VERSION 101
#define IDC_PASSWORD 803

#define IDD_PROFILE 200
#define IDC_PROFILE_LINES 201
#define IDC_LAST_LOGIN 802

#define IDD_REFUSAL 100
#define IDC_REFUSAL 104

#define IDS_CAPTION 1
#define IDS_LOGIN_FAILED 4
#define IDS_ALREADY_LOGGED_IN 8
#define IDS_NO_DIALOG 10
#define IDS_LOGOUT_FAILED 24
// For a count of exactly 1; the next text serves larger counts.
#define IDS_ONE_NEW_MESSAGE 25
#define IDS_NEW_MESSAGES 26
#define IDS_REFUSED 28
#define IDS_TRY_FULL_NAME 29
#define IDS_NO_LAST_LOGIN 30
#define IDS_ON_NETWORK_FILES 31
#define IDS_UPDATE_FAILED 32
#define IDS_PROFILE_NOT_RUN 33
