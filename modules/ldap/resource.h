// ZelLdap's own resources. Those of its pages come from the framework.
#pragma once

#define IDS_UNMANAGEABLE 96
#define IDS_NO_PROGRAM 106
#define IDS_MANAGE_LDAP 107
#define IDS_PROGRAM_FAILED 32825

#define IDB_LARGE 183
#define IDB_SMALL 184
