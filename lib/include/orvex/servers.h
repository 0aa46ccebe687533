/* What a server offers and how it is configured, its clock, and the NetWare servers behind a gateway. */
#pragma once

#include "orvex/directory.h"

VEV_BEGIN_DECLARATIONS

#define VEV_SVR_NOT_ADMINISTRATOR VEV_STATUS_CODE(5017)
#define VEV_TIME_FORMAT_TOO_LONG VEV_STATUS_CODE(5032)
#define VEV_TIME_TEXT_CUT VEV_STATUS_CODE(5033)

#define VEV_PROGRAM_NAME_SIZE 14

typedef struct VEV_PROG_DESC {
    char name[VEV_PROGRAM_NAME_SIZE];
    char description[64];
    uint16_t type; /**< the type of the services that it runs */
    uint8_t flags[2];
    char text[64];
} VEV_PROG_DESC;
VEV_ASSERT_SIZE(VEV_PROG_DESC, 146);

typedef struct VEV_SVC_ENTRY {
    char name[VEV_NAME_SIZE];
    uint16_t type;
} VEV_SVC_ENTRY;
VEV_ASSERT_SIZE(VEV_SVC_ENTRY, 66);

/* Where a walk through a server's programs or services stands. The caller only provides the room. */
typedef struct VEV_PROG_ENUM {
    uint32_t cursor;
    uint16_t ended;
    uint16_t index;
    uint16_t count;
    VEV_PROG_DESC entries[10];
    VEV_PORT port;
} VEV_PROG_ENUM;
VEV_ASSERT_SIZE(VEV_PROG_ENUM, 1486);

typedef struct VEV_SVC_ENUM {
    uint32_t cursor;
    uint16_t ended;
    uint16_t index;
    uint16_t count;
    VEV_SVC_ENTRY entries[14];
    VEV_PORT port;
} VEV_SVC_ENUM;
VEV_ASSERT_SIZE(VEV_SVC_ENUM, 950);

/* Set `*first` to 1 and call until the entry comes back all zero. */

/** The next program from which an administrator can create services. */
VEV_STATUS WINAPI VevGetSvrPrograms(VEV_DV_SESS* session, const char* server, uint16_t* first, VEV_PROG_ENUM* state,
                                    VEV_PROG_DESC* program);
/** The next service that the server runs. */
VEV_STATUS WINAPI VevGetSvrSvcs(VEV_DV_SESS* session, const char* server, uint16_t* first, VEV_SVC_ENUM* state,
                                VEV_SVC_ENTRY* service);

/* VEV_SVR_CONFIG_ITEM.kind */
#define VEV_CONFIG_END 0
#define VEV_CONFIG_DISK 1
#define VEV_CONFIG_PRINTER 2

typedef struct VEV_SVR_CONFIG_ITEM {
    uint16_t kind;
    char name[60];
    union {
        uint32_t disk[2];
        uint16_t printer[2];
    } values;
} VEV_SVR_CONFIG_ITEM;
VEV_ASSERT_SIZE(VEV_SVR_CONFIG_ITEM, 70);

typedef struct VEV_SLOT_INFO {
    uint16_t values[4];
    char name[32];
    char text[64];
} VEV_SLOT_INFO;
VEV_ASSERT_SIZE(VEV_SLOT_INFO, 104);

/* The library's lists during a walk. It frees them when the walk ends or fails, so walk to the end. */
typedef struct VEV_SVR_CONFIG_ENUM {
    uint16_t phase;
    void* firstList;
    void* secondList;
} VEV_SVR_CONFIG_ENUM;

typedef struct VEV_SLOT_ENUM {
    uint16_t phase;
    void* list;
} VEV_SLOT_ENUM;

/* Zero `*index` and the state, and call until the index comes back 0; that call's entry is all zero. */

/** The next of the server's disks, and after them of its printers. */
VEV_STATUS WINAPI VevGetSvrConfig(const VEV_PORT* port, uint16_t* index, VEV_SVR_CONFIG_ENUM* state,
                                  VEV_SVR_CONFIG_ITEM* item);
/** The next entry of the server's two slot lists. */
VEV_STATUS WINAPI VevGetSlotInfo(const VEV_PORT* port, uint16_t* index, VEV_SLOT_ENUM* state, VEV_SLOT_INFO* slot);

typedef struct VEV_INTL_LOCS {
    uint16_t count;
    char names[50][16];
} VEV_INTL_LOCS;
VEV_ASSERT_SIZE(VEV_INTL_LOCS, 802);

/** The server's international locations. A null `port` means any server; the null port receives the one found. */
VEV_STATUS WINAPI VevGetSvrIntlLocs(const VEV_DV_SESS* unused, VEV_PORT* port, VEV_INTL_LOCS* locations);

#define VEV_SERVER_REVISION_TEXT_SIZE 16

/**
 * The name, revision and serial number of the server to which any `port` belongs. Every output is optional. A size is
 * the buffer's on entry and what the whole text needs on return; a cut name gives 1080, a cut revision text 1053.
 */
VEV_STATUS WINAPI VevGetSvrLRev(const VEV_PORT* port, char* name, uint16_t* nameSize, uint32_t* revision, char* text,
                                uint16_t* textSize, uint32_t* serialNumber);
/** The same, with the low 16 bits of the revision. */
VEV_STATUS WINAPI VevGetSvrRev(const VEV_PORT* port, char name[VEV_SERVER_NAME_SIZE], uint16_t* revision,
                               char text[VEV_SERVER_REVISION_TEXT_SIZE], uint32_t* serialNumber);

typedef struct VEV_TIME {
    uint16_t second;
    uint16_t minute;
    uint16_t hour;
    uint16_t day;
    uint16_t month;     /**< 1 to 12 */
    uint16_t year;      /**< four digits */
    uint16_t dayOfWeek; /**< 0 is Sunday */
    uint16_t dayOfYear; /**< from 0 */
    uint16_t daylightSaving;
    int16_t zoneMinutes;
    uint32_t raw; /**< seconds since 1 January 1970 */
} VEV_TIME;
VEV_ASSERT_SIZE(VEV_TIME, 24);

/* The process keeps one time server: the last `port` given, or else one found. It is forgotten when it fails. */

/** The time server's local time. */
VEV_STATUS WINAPI VevGetLocalTime(const VEV_DV_SESS* unused, const VEV_PORT* port, VEV_TIME* time);
/** A raw time as the time server's local time; as the workstation's, even on failure, when no server converts it. */
VEV_STATUS WINAPI VevConvRawToTime(const VEV_DV_SESS* unused, uint32_t raw, VEV_TIME* time);
/** Has the time server word a raw time by a format of at most 99 characters. `size` is as for VevGetSvrLRev. */
VEV_STATUS WINAPI VevFormatTime(const VEV_DV_SESS* unused, const VEV_PORT* port, const char* format, uint32_t raw,
                                char* text, uint16_t* size);
/** Sets a server's clock, which only a member of its AdminList may do. */
VEV_STATUS WINAPI VevSetNetTime(VEV_DV_SESS* session, const char* server, uint32_t raw);

/* NetWare. A null `gateway` means the one that the directory names; the null port receives it. */

/** As VevGetSvrPrograms, but every program. */
VEV_STATUS WINAPI VevGetNwSvrPrograms(VEV_DV_SESS* session, const VEV_PORT* unused, const char* server, uint16_t* first,
                                      VEV_PROG_ENUM* state, VEV_PROG_DESC* program);
/** As VevGetSvrSvcs. */
VEV_STATUS WINAPI VevGetNwSvrSvcs(VEV_DV_SESS* session, const VEV_PORT* unused, const char* server, uint16_t* first,
                                  VEV_SVC_ENUM* state, VEV_SVC_ENTRY* service);

#define VEV_NW_VOLUME_NAME_SIZE 16
#define VEV_NW_VOLUMES_PER_CALL 32

/** The volume names at `cursor`, from one of two lists: `kind` 0, or any other. Unused places are empty. */
VEV_STATUS WINAPI VevGetNwSvrVols(VEV_DV_SESS* session, VEV_PORT* gateway, uint16_t kind, const char* server,
                                  uint32_t* cursor, char volumes[VEV_NW_VOLUMES_PER_CALL][VEV_NW_VOLUME_NAME_SIZE]);
/** A user's space on a volume, in kilobytes. Every output is optional. */
VEV_STATUS WINAPI VevGetNwUserVolUsage(VEV_DV_SESS* session, VEV_PORT* gateway, const char* server, const char* user,
                                       const char* volume, uint32_t* restricted, uint32_t* limit, uint32_t* used);
/** Sets or lifts a user's limit, in kilobytes, which only a member of the NetWare server's AdminList may do. */
VEV_STATUS WINAPI VevSetNwUserVolUsage(VEV_DV_SESS* session, VEV_PORT* gateway, const char* server, const char* user,
                                       const char* volume, uint16_t restricted, uint32_t limit);

VEV_END_DECLARATIONS
