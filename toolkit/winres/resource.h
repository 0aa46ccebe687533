// The ids of ORXAPIR's resources. Every translation of the library uses the same.
#pragma once

// The question about a computer name that another machine holds
#define IDD_COMPUTER_NAME 1000
#define IDC_LEAVE_NAME 1001
#define IDC_COMPUTER_NAME 1003
#define IDC_FORMER_USER 1004
#define IDC_TAKE_OVER 1005
#define IDC_USE_TYPED_NAME 1007
#define IDC_USE_TYPED_HEADING 1009
#define IDC_USE_TYPED_TEXT 1010
#define IDC_LEAVE_MARK 1013
#define IDC_TAKE_OVER_MARK 1014
#define IDC_USE_TYPED_MARK 1015
