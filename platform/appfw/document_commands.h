// The commands of a program that edits several documents. Resource scripts include this too.
#pragma once

#include "platform/appfw/command_ids.h"

#define ID_FILE_CLOSE 57602
#define ID_FILE_SAVE 57603
#define ID_FILE_SAVE_AS 57604
#define ID_PRINT_SETUP 57606
#define ID_PRINT 57607
#define ID_WINDOW_NEW 57648
#define ID_WINDOW_ARRANGE 57649
#define ID_WINDOW_CASCADE 57650
#define ID_WINDOW_TILE 57651
#define ID_DEFAULT_HELP 57671
