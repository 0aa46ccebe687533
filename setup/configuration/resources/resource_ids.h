// The ids of clientcfgr. Every translation keeps them.
#pragma once

// Each is followed by those of the other areas, in the order in which they are shown.
#define IDS_FIRST_LABEL 100
#define IDS_FIRST_STATUS 300
#define ID_FIRST_AREA 100

#define ID_HELP_CONTENTS 110
#define ID_HELP_ON_HELP 114
#define ID_ABOUT 115
#define ID_EXIT 200
