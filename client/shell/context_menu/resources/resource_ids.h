// What ORXCMH expects of its resource library, in any language.
#pragma once

#define IDD_PATTERNS 101
#define IDC_PATTERNS 1001
#define IDC_ADD 1003
#define IDC_REMOVE 1005

#define IDS_MENU_ITEM 1
#define IDS_BAD_PATTERN 2
#define IDS_PATTERNS_CAPTION 3
#define IDS_PATTERNS_NOT_SAVED 4
