/*
 * Sessions with a mail service, and the mail statuses.
 *
 * Unless a function says otherwise, a `mailbox` must be the session's own or its shared one, spelled exactly as it
 * was given then, and a `folder` has 1 to 13 characters, none of them "/", a tab or a line or page break; its trailing
 * blanks do not count. One thread at a time may use a session.
 */
#pragma once

#include "orvex/workstation.h"

VEV_BEGIN_DECLARATIONS

#define VEV_MAIL_BAD_ARGUMENT VEV_STATUS_CODE(3001)
#define VEV_MAIL_NAME_TOO_LONG VEV_STATUS_CODE(3002)
#define VEV_MAIL_NAME_UNAVAILABLE VEV_STATUS_CODE(3007) /**< the directory cannot answer for the name */
#define VEV_MAIL_OLD_SERVICE VEV_STATUS_CODE(3009)
#define VEV_MAIL_NO_MEMORY VEV_STATUS_CODE(3010)
#define VEV_MAIL_NO_HANDLE VEV_STATUS_CODE(3011)
#define VEV_MAIL_BAD_RECIPIENT_KIND VEV_STATUS_CODE(3012)
#define VEV_MAIL_NO_RECIPIENT VEV_STATUS_CODE(3014)
#define VEV_MAIL_NO_SESSION VEV_STATUS_CODE(3017) /**< also when its user has logged out since */
#define VEV_MAIL_NO_MESSAGE VEV_STATUS_CODE(3019) /**< not open in this session, or not at the service */
#define VEV_MAIL_NOT_LOGGED_IN VEV_STATUS_CODE(3026)
#define VEV_MAIL_LIMIT_TOO_HIGH VEV_STATUS_CODE(3043)
#define VEV_MAIL_BAD_BODY_PART VEV_STATUS_CODE(3058)
#define VEV_MAIL_SERVICE_MAILBOX VEV_STATUS_CODE(3063) /**< the name is the mail service's own */
#define VEV_MAIL_NOT_ADMINISTRATOR VEV_STATUS_CODE(3064)
#define VEV_MAIL_OLD_DESTINATION VEV_STATUS_CODE(3065)
#define VEV_MAIL_DATA_TOO_LONG VEV_STATUS_CODE(3066)
#define VEV_MAIL_BAD_OPEN_BRACKET VEV_STATUS_CODE(3067)
#define VEV_MAIL_BAD_RECIPIENT VEV_STATUS_CODE(3068) /**< too long, or its quote is left open */
#define VEV_MAIL_BAD_CLOSE_BRACKET VEV_STATUS_CODE(3069)
#define VEV_MAIL_FOLDER_TOO_LONG VEV_STATUS_CODE(3070)
#define VEV_MAIL_BAD_VALUE_TYPE VEV_STATUS_CODE(3085)
#define VEV_MAIL_BAD_PARAMETER VEV_STATUS_CODE(3096)
#define VEV_MAIL_UNKNOWN_FIELD VEV_STATUS_CODE(3097)
#define VEV_MAIL_VALUE_CUT VEV_STATUS_CODE(3098)
#define VEV_MAIL_NO_CAPABILITY VEV_STATUS_CODE(3108)
#define VEV_MAIL_RESERVED_FOLDER VEV_STATUS_CODE(3113)

/* Buffer sizes, with the terminator */
#define VEV_MAIL_ID_SIZE 14
#define VEV_MAIL_FOLDER_SIZE 14
#define VEV_MAIL_FIELD_CODE_SIZE 32

/** A session, known to callers only by its address. */
typedef struct VEV_MAIL_SESSION VEV_MAIL_SESSION;

/**
 * Opens a session for the logged-in `user`. An empty `service` stands for the nearest mail service and receives its
 * name. `revision` is -1 for a service that tells none. After a failure `*session` is null.
 */
VEV_STATUS WINAPI VevStartMailSession(const char* user, char service[VEV_NAME_SIZE], int16_t* revision,
                                      VEV_MAIL_SESSION** session);
/** The same, with the two counters that the service reports. */
VEV_STATUS WINAPI VevStartMailSession2(const char* user, char service[VEV_NAME_SIZE], int16_t* revision,
                                       VEV_MAIL_SESSION** session, uint32_t* firstCounter, uint32_t* secondCounter);
/** The same, by the service's second way of opening. */
VEV_STATUS WINAPI VevStartMailSession3(const char* user, char service[VEV_NAME_SIZE], int16_t* revision,
                                       VEV_MAIL_SESSION** session, uint32_t* firstCounter, uint32_t* secondCounter);
/** Ends a session and frees it with its envelopes, whatever the status. */
VEV_STATUS WINAPI VevEndMailSession(VEV_MAIL_SESSION* session);

/** Asks for administrator access, with which the functions that say so accept any mailbox. From revision 6. */
VEV_STATUS WINAPI VevRequestAdminAccess(VEV_MAIL_SESSION* session);
/** Makes another mailbox the session's shared one. From revision 6. */
VEV_STATUS WINAPI VevChangeMailboxSession(VEV_MAIL_SESSION* session, const char* user, const char* mailbox);
/** Opens another user's mailbox as the session's shared one. `access` and the outputs are the service's. */
VEV_STATUS WINAPI VevShareMailSession(VEV_MAIL_SESSION* session, const char* mailbox, uint16_t access,
                                      char name[VEV_NAME_SIZE], uint32_t* first, uint32_t* second);
/** The same by a newer procedure; VEV_MAIL_OLD_SERVICE where the service lacks it. */
VEV_STATUS WINAPI VevShareMailSession2(VEV_MAIL_SESSION* session, const char* mailbox, uint16_t access,
                                       char name[VEV_NAME_SIZE], uint32_t* first, uint32_t* second);

#define VEV_MAIL_MAX_SHARE_NAMES 10

typedef struct VEV_MAIL_ACCESS_LIST {
    uint16_t count;
    char** names; /**< each of VEV_NAME_SIZE bytes */
} VEV_MAIL_ACCESS_LIST;
VEV_ASSERT_SIZE(VEV_MAIL_ACCESS_LIST, 6);

/** Who may share a mailbox. The list must have VEV_MAIL_MAX_SHARE_NAMES buffers. */
VEV_STATUS WINAPI VevGetShareMailboxAccess(VEV_MAIL_SESSION* session, const char* mailbox, VEV_MAIL_ACCESS_LIST* list);
/** Replaces that list; VEV_MAIL_BAD_PARAMETER for more than VEV_MAIL_MAX_SHARE_NAMES names. */
VEV_STATUS WINAPI VevSetShareMailboxAccess(VEV_MAIL_SESSION* session, const char* mailbox,
                                           const VEV_MAIL_ACCESS_LIST* list);

/* Capabilities, which services have from revision 12 */
#define VEV_MAIL_CAN_KEEP_RECIPIENT_VALUES 0
#define VEV_MAIL_CAN_KEEP_EXTRA_PART 1

/** 0 when the service has the capability, else VEV_MAIL_NO_CAPABILITY. */
VEV_STATUS WINAPI VevIsMailCapabilitySupported(VEV_MAIL_SESSION* session, uint16_t capability);

/** Whether the process's texts are Latin-1, as at first, or in the PC code page. Returns the new setting, 1 or 0. */
int WINAPI VevSetMailIntl(int16_t latin1);
/** The version of the mail library. */
VEV_STATUS WINAPI VevGetMailVersion(VEV_API_VERSION* version);

#define VEV_MAIL_ZONE_NAME_SIZE 4
/** A server's time, with its zone's offset in minutes and its name. */
VEV_STATUS WINAPI VevGetTime(uint32_t* time, int16_t* zoneOffset, char zoneName[VEV_MAIL_ZONE_NAME_SIZE]);

VEV_END_DECLARATIONS
