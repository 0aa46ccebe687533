// The texts of TOLR.
#pragma once

#define IDS_AWAITS_RESTART 1
#define IDS_SETUP_RUNS 2
#define IDS_NOT_STARTED 3
#define IDS_NO_HOME 4
