/* Files and directories on mapped drives: their access rights lists and their attributes. */
#pragma once

#include "orvex/directory.h"

VEV_BEGIN_DECLARATIONS

#define VEV_RIGHTS_BAD_REPLY VEV_STATUS_CODE(58)
#define VEV_RIGHTS_BAD_ARGUMENT VEV_STATUS_CODE(87)
#define VEV_RIGHTS_OLD_DRIVE VEV_STATUS_CODE(102)
#define VEV_RIGHTS_NO_MEMORY VEV_STATUS_CODE(1106)
#define VEV_RIGHTS_NOT_A_DIRECTORY VEV_STATUS_CODE(1107)
#define VEV_RIGHTS_CANNOT_COPY VEV_STATUS_CODE(1110)
#define VEV_RIGHTS_BAD_LIST VEV_STATUS_CODE(65535)
#define VEV_FILE_BAD_PATH VEV_STATUS_CODE(4877)

/* Views of a list */
#define VEV_VIEW_NATIVE 0
#define VEV_VIEW_MACINTOSH 1
#define VEV_VIEW_UNIX 2
#define VEV_VIEW_UNKNOWN 3

/** The right to change the list. */
#define VEV_RIGHT_CONTROL 0x20
#define VEV_ALL_RIGHTS 0x3F
#define VEV_MAX_RIGHTS_ENTRIES 5

/** Six bits each. For a directory: on itself, and on its new files. A file has only the first. */
typedef struct VEV_RIGHTS {
    uint32_t first;
    uint32_t second;
} VEV_RIGHTS;

typedef struct VEV_RIGHTS_ENTRY {
    VEV_RIGHTS rights;
    uint16_t type; /**< 1, 2, 4 or 8 */
    char name[VEV_NAME_SIZE];
} VEV_RIGHTS_ENTRY;
VEV_ASSERT_SIZE(VEV_RIGHTS_ENTRY, 74);

/** Names are in the PC code page. An old drive keeps only the entries, and only for directories. */
typedef struct VEV_ACCESS_RIGHTS_LIST {
    uint16_t view;
    uint16_t savedView; /**< the view in which the list was last written */
    char owner[VEV_NAME_SIZE];
    char group[VEV_NAME_SIZE];
    VEV_RIGHTS ownerRights;
    VEV_RIGHTS groupRights;
    VEV_RIGHTS worldRights;
    uint16_t flags;
    uint16_t furtherFlags; /**< 0 to 7 */
    VEV_RIGHTS largestRights;
    uint16_t entryCount;
    VEV_RIGHTS_ENTRY entries[VEV_MAX_RIGHTS_ENTRIES];
    uint16_t refusedEntry; /**< after a refused write, the entry at fault, counted from 1 */
} VEV_ACCESS_RIGHTS_LIST;
VEV_ASSERT_SIZE(VEV_ACCESS_RIGHTS_LIST, 542);

/** Reads a list in one of its views. */
VEV_STATUS WINAPI VevGetAccessRightsList(const char* path, uint16_t view, VEV_ACCESS_RIGHTS_LIST* list);
/** Writes a list. */
VEV_STATUS WINAPI VevSetAccessRightsList(const char* path, VEV_ACCESS_RIGHTS_LIST* list);
/** Copies a list to another path of the same drive, but not from a file to a directory. */
VEV_STATUS WINAPI VevDuplicateAccessRightsList(const char* source, const char* target);
/** The rights that a path's list gives a user. */
VEV_STATUS WINAPI VevGetUserAccessRights(const char* user, const char* path, uint16_t view, uint32_t* rights);

/** What the file service keeps of a file. It gives the unnamed fields their meaning. */
typedef struct VEV_FILE_ATTRS {
    char name[15];
    char secondText[32];
    char thirdText[13];
    uint32_t leadingValues[3];
    uint32_t attributes;
    uint32_t trailingValues[3];
} VEV_FILE_ATTRS;
VEV_ASSERT_SIZE(VEV_FILE_ATTRS, 88);

/* `path` starts with a mapped drive. A `service` that is missing or the null port is looked up on `session`. */

/** Reads a file's record. */
VEV_STATUS WINAPI VevGetFileAttributes(VEV_DV_SESS* session, const VEV_PORT* service, const char* path,
                                       VEV_FILE_ATTRS* record);
/** Writes a file's attribute word. */
VEV_STATUS WINAPI VevSetFileAttributes(VEV_DV_SESS* session, const VEV_PORT* service, const char* path,
                                       uint32_t attributes);

VEV_END_DECLARATIONS
