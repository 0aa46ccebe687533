// What the resource scripts of the modules for directory objects share.
#pragma once

#include "platform/appfw/command_ids.h"

#define PAGE_STYLE DS_SHELLFONT | WS_CHILD | WS_CAPTION
#define DIALOG_STYLE DS_SHELLFONT | DS_MODALFRAME | DS_CONTEXTHELP | WS_POPUP | WS_CAPTION | WS_SYSMENU
#define FIRST_CHOICE WS_GROUP | WS_TABSTOP
