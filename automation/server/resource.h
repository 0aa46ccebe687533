// The library's texts. A language library has the same ids.
#pragma once

#define IDS_NOT_LOGGED_IN 1
#define IDS_UNKNOWN_ERROR 2
#define IDS_ADMIN_LIST_DESCRIPTION 3
#define IDS_MORE_DATA 4
#define IDS_NEVER_LOGGED_IN 5
#define IDS_RENAMED 6
#define IDS_LEFT_TO_EVERYBODY 7
