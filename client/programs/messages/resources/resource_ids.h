// What messages expects of its resource library, in any language, besides "MessagesMenu" and "MessagesAccel".
#pragma once

// Ties the code to its resources by number. The two control numbers go to child windows that the
// code creates, the ID_ numbers arrive as commands, and the IDS_ numbers select strings.
#define IDC_MESSAGES 9999
#define IDC_COUNT 9998

#define ID_HELP_KEY 3
#define ID_DETAILS 1001
#define ID_CUT 1004
#define ID_COPY 1005
#define ID_DELETE 1006
#define ID_POPUP_OPTIONS 1008
#define ID_HELP_CONTENTS 1009
// This and the next two must stay consecutive, because OnCommand computes their help topics from
// the distance to this one.
#define ID_HELP_KEYBOARD 1010
#define ID_HELP_COMMANDS 1011
#define ID_HELP_PROCEDURES 1012
#define ID_HELP_ON_HELP 1013
#define ID_ABOUT 1014
#define ID_EXIT 1015
#define ID_SEND 1016
#define ID_SELECT_ALL 1017
#define ID_LOCAL_SOUND 1018

#define IDS_TITLE 0
#define IDS_NO_CLASS 1
#define IDS_NO_WINDOW 2
#define IDS_NO_MESSAGES 3
#define IDS_ONE_MESSAGE 4
#define IDS_MESSAGE_COUNT 5
#define IDS_DETAILS 8
#define IDS_DETAILS_CAPTION 9
#define IDS_SENDER_NO_MEMORY 13
#define IDS_SENDER_NOT_FOUND 14
#define IDS_SENDER_FAILED 15
#define IDS_NO_SERVICE 18
#define IDS_CONNECTION_ENDED 19
#define IDS_DETAILS_WITH_SENDER 20
#define IDS_NO_CLIPBOARD 21
