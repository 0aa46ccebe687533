/* The statuses of the directory, Dirvale, and the records that it keeps for its objects. */
#pragma once

#include "orvex/status.h"

/* Names. VEV_NAME_TOO_LONG belongs here too. */
#define VEV_DV_BAD_NAME VEV_STATUS_CODE(1001) /**< also: a required text is missing */
#define VEV_DV_ORG_TOO_LONG VEV_STATUS_CODE(1002)
#define VEV_DV_GROUP_TOO_LONG VEV_STATUS_CODE(1003) /**< also of a server's or a login location's name */
#define VEV_DV_ITEM_TOO_LONG VEV_STATUS_CODE(1004)
#define VEV_DV_NO_MEMORY VEV_STATUS_CODE(1006)
#define VEV_DV_BAD_ORG_NAME VEV_STATUS_CODE(1007)
#define VEV_DV_ORG_EXISTS VEV_STATUS_CODE(1008)
#define VEV_DV_BAD_GROUP_NAME VEV_STATUS_CODE(1009)
#define VEV_DV_GROUP_EXISTS VEV_STATUS_CODE(1010)
#define VEV_DV_NO_SUCH_ORG VEV_STATUS_CODE(1011)
#define VEV_DV_NO_SUCH_GROUP VEV_STATUS_CODE(1012)
#define VEV_DV_NOT_FOUND VEV_STATUS_CODE(1013) /**< no such object, or it has no such record */
#define VEV_DV_WRONG_CLASS VEV_STATUS_CODE(1014)
#define VEV_DV_EXISTS VEV_STATUS_CODE(1015)
#define VEV_DV_BAD_CHARACTER VEV_STATUS_CODE(1016)

/* Sessions and listings */
#define VEV_DV_NO_SESSION VEV_STATUS_CODE(1017)
#define VEV_DV_BUSY VEV_STATUS_CODE(1018) /**< ask again */
#define VEV_DV_LIST_BUSY VEV_STATUS_CODE(1024)
#define VEV_DV_UNAVAILABLE VEV_STATUS_CODE(1037)
#define VEV_DV_SESSION_LOST VEV_STATUS_CODE(1039) /**< in the middle of a result that takes several requests */
#define VEV_DV_NO_MORE VEV_STATUS_CODE(1041)
#define VEV_DV_NO_MATCH VEV_STATUS_CODE(1042)

/* Objects */
#define VEV_DV_ALREADY_MEMBER VEV_STATUS_CODE(1020)
#define VEV_DV_NOT_MEMBER VEV_STATUS_CODE(1021)
#define VEV_DV_GROUP_NOT_EMPTY VEV_STATUS_CODE(1022)
#define VEV_DV_NO_SUCH_SERVER VEV_STATUS_CODE(1025)
#define VEV_DV_WRONG_PASSWORD VEV_STATUS_CODE(1026)
#define VEV_DV_BAD_NEW_PASSWORD VEV_STATUS_CODE(1027)
#define VEV_DV_INVALID_PASSWORD VEV_STATUS_CODE(1028)
#define VEV_DV_RECORD_TOO_LONG VEV_STATUS_CODE(1031)
#define VEV_DV_ACCESS_DENIED VEV_STATUS_CODE(1033)
#define VEV_DV_TEXT_TOO_LONG VEV_STATUS_CODE(1052)
#define VEV_DV_PASSWORD_TOO_LONG VEV_STATUS_CODE(1079)
#define VEV_DV_FOREIGN_NONCE VEV_STATUS_CODE(1804) /**< not issued by a server that holds the user's group */

/* Arguments */
#define VEV_DV_VALUE_CUT VEV_STATUS_CODE(1053) /**< a value or text did not fit the caller's buffer */
#define VEV_DV_BAD_ARGUMENT VEV_STATUS_CODE(1068)
#define VEV_DV_NAME_CUT VEV_STATUS_CODE(1080) /**< a name did not fit the caller's buffer */

/* Old servers */
#define VEV_DV_OLD_GROUP_SERVER VEV_STATUS_CODE(65534)
#define VEV_DV_OLD_SERVER VEV_STATUS_CODE(65535)

VEV_BEGIN_DECLARATIONS

/* Sizes of buffers, with the terminator */
#define VEV_ITEM_NAME_SIZE 32
#define VEV_NAME_PART_SIZE 16  /**< the group or the organization alone */
#define VEV_GROUP_NAME_SIZE 32 /**< group@organization */
#define VEV_SERVER_NAME_SIZE 16
#define VEV_DESCRIPTION_SIZE 64
#define VEV_PASSWORD_SIZE 16

/* Object classes */
#define VEV_CLASS_ANY 0
#define VEV_CLASS_USER 1
#define VEV_CLASS_SERVICE 2
#define VEV_CLASS_LIST 3
#define VEV_CLASS_NICKNAME 4
#define VEV_CLASS_GROUP 5

/* Record types. Every type but the main record holds bytes. */
#define VEV_RECORD_MAIN 0
#define VEV_RECORD_PROFILE 1
#define VEV_RECORD_SECURITY 600
#define VEV_RECORD_ATTRIBUTES 762

/* VEV_ASSOC_RECORD.kind */
#define VEV_KIND_NONE 0
#define VEV_KIND_USER 1
#define VEV_KIND_SERVICE 2
#define VEV_KIND_LIST 3
#define VEV_KIND_NICKNAME 4
#define VEV_KIND_NAMES 5
#define VEV_KIND_FEW_NAMES 6 /**< a page of at most 10 */
#define VEV_KIND_BYTES 8
#define VEV_KIND_GROUP 9

/** MMDDYY, without a terminator. */
#define VEV_SHORT_DATE_SIZE 6

/** The fields named `reserved` are the directory's own; write them back as they were read. */
typedef struct VEV_USER_RECORD {
    uint16_t subtype;
    char description[VEV_DESCRIPTION_SIZE];
    uint16_t reserved1;
    VEV_PORT ports[3];
    uint8_t reserved2[4];
    VEV_TIME_T lastLogin;
    uint16_t hasSecurity;                 /**< 1 when the user's own security record holds, not the group's */
    char expiration[VEV_SHORT_DATE_SIZE]; /**< "000000" for never, "123199" for any date after 1999 */
    uint8_t reserved3[2];
    uint16_t loginDisabled;
    VEV_TIME_T lastPasswordChange;
    uint16_t mustChangePassword;
    char laterExpiration[VEV_SHORT_DATE_SIZE]; /**< a date after 1999, else "000000" */
} VEV_USER_RECORD;
VEV_ASSERT_SIZE(VEV_USER_RECORD, 148);

typedef struct VEV_SERVICE_RECORD {
    uint16_t type;
    char description[VEV_DESCRIPTION_SIZE];
    uint16_t reserved;
    VEV_PORT port;
    char server[VEV_SERVER_NAME_SIZE];
} VEV_SERVICE_RECORD;
VEV_ASSERT_SIZE(VEV_SERVICE_RECORD, 100);

/** The item name and the type of the list of a group's administrators. */
#define VEV_ADMIN_LIST_NAME "AdminList"
#define VEV_ADMIN_LIST_TYPE 100

typedef struct VEV_LIST_RECORD {
    uint16_t type;
    char description[VEV_DESCRIPTION_SIZE];
} VEV_LIST_RECORD;

typedef struct VEV_NICKNAME_RECORD {
    uint16_t hash; /**< VevHashDvName of the target, in Latin-1 */
    char target[VEV_NAME_SIZE];
} VEV_NICKNAME_RECORD;

#define VEV_MAX_GROUP_SERVERS 3

typedef struct VEV_GROUP_RECORD {
    char description[VEV_DESCRIPTION_SIZE];
    uint16_t serverCount;
    char servers[VEV_MAX_GROUP_SERVERS][VEV_SERVER_NAME_SIZE]; /**< the group's own, then those with a shadow */
} VEV_GROUP_RECORD;

#define VEV_NAMES_PER_PAGE 15

typedef struct VEV_NAME_PAGE {
    uint16_t count;
    char names[VEV_NAMES_PER_PAGE][VEV_NAME_SIZE];
} VEV_NAME_PAGE;

typedef struct VEV_BYTES_RECORD {
    uint16_t count;
    uint8_t* data;
} VEV_BYTES_RECORD;

/** A record of an object, or a page of a listing. `kind` says which member holds. */
typedef struct VEV_ASSOC_RECORD {
    uint16_t kind;
    VEV_UNNAMED union {
        VEV_NAME_PAGE page;
        VEV_USER_RECORD user;
        VEV_SERVICE_RECORD service;
        VEV_LIST_RECORD list;
        VEV_NICKNAME_RECORD nickname;
        VEV_GROUP_RECORD group;
        VEV_BYTES_RECORD bytes;
    };
} VEV_ASSOC_RECORD;
VEV_ASSERT_SIZE(VEV_ASSOC_RECORD, 964);

VEV_END_DECLARATIONS
