// The commands and status panes that every program on the framework shares. Resource scripts include this too.
#pragma once

#define ID_FILE_NEW 57600
#define ID_FILE_OPEN 57601
#define ID_EDIT_COPY 57634
#define ID_EDIT_CUT 57635
#define ID_EDIT_PASTE 57637
#define ID_EDIT_UNDO 57643
#define ID_SPLIT 57653
#define ID_ABOUT 57664
#define ID_EXIT 57665
#define ID_HELP_TOPICS 57667
#define ID_CONTEXT_HELP 57669
#define ID_HELP 57670
#define ID_NEXT_PANE 57680
#define ID_PREVIOUS_PANE 57681

#define ID_CAPS_LOCK_PANE 59137
#define ID_NUM_LOCK_PANE 59138
#define ID_SCROLL_LOCK_PANE 59139
#define ID_STATUS_BAR 59393

#ifndef IDC_STATIC
#define IDC_STATIC (-1)
#endif
