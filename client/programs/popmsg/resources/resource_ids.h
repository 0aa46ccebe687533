// What POPMSG expects of its resource library, in any language.
#pragma once

#define IDD_MESSAGE 100
#define IDC_MESSAGE 101
