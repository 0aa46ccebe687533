/* The library itself, and the variables that all programs of a workstation share. */
#pragma once

#include "orvex/status.h"

VEV_BEGIN_DECLARATIONS

typedef struct VEV_API_VERSION {
    uint32_t major;
    uint32_t minor;
    uint32_t build;
    VEV_TIME_T buildTime;
} VEV_API_VERSION;
VEV_ASSERT_SIZE(VEV_API_VERSION, 16);

/** The version of this interface. */
VEV_STATUS WINAPI VevGetApiVersion(VEV_API_VERSION* version);
/** Closes the process's sockets and devices. The next call that needs them opens them again. */
VEV_STATUS WINAPI VevDone(void);

/* Workstation variables, with their sizes in bytes */
#define VEV_VAR_DIRECTORY_PORT 1      /**< 16 */
#define VEV_VAR_DIRECTORY_SESSION 2   /**< 4, in wire order: the session that the login opened */
#define VEV_VAR_SCREEN_COLORS 3       /**< 4 */
#define VEV_VAR_USER_NAME 4           /**< 64 */
#define VEV_VAR_SECOND_NAME 6         /**< 64 */
#define VEV_VAR_LOGIN_FLAG 7          /**< 1, cleared at logout */
#define VEV_VAR_MESSAGE_FLAGS 8       /**< 1 */
#define VEV_VAR_ROUTING_PORT 9        /**< 16 */
#define VEV_VAR_MAIL_SETTING 11       /**< up to 64 */
#define VEV_VAR_MESSAGE_TIMEOUT 12    /**< 4, seconds */
#define VEV_VAR_LOGIN_BLOCK 14        /**< 246, cleared at logout */
#define VEV_VAR_NONCE 15              /**< 14 */
#define VEV_VAR_FAILED_LOGINS 16      /**< 2 */
#define VEV_VAR_NEW_MAIL 17           /**< 1, 'y' when mail has arrived */
#define VEV_VAR_PROFILE_KEY 18        /**< 8 */
#define VEV_VAR_LOCATION 20           /**< 4 */
#define VEV_VAR_DRIVE_Z_PORT 21       /**< 16 */
#define VEV_VAR_POPUP_OPTIONS 27      /**< 4 */
#define VEV_VAR_SERVICE_VALUE 30      /**< 4, stored by the workstation service */
#define VEV_VAR_MAIL_CHANGES 32       /**< 8 */
#define VEV_VAR_DIRECTORY_REVISION 34 /**< 4; 60000 and up marks the directory port as usable */
#define VEV_VAR_PROFILE_FLAGS 37      /**< 4 */

/**
 * The variables of a process that does not use the redirector's: one that prefers IP, a service back end, or a thread
 * with a service user of its own. It has no others, except that it reads the location as "USA".
 */
typedef struct VEV_GLOBAL_VARS {
    VEV_PORT directoryPort;
    uint8_t directorySession[4];
    char userName[VEV_NAME_SIZE];
    char secondName[VEV_NAME_SIZE];
    VEV_NONCE nonce;
    uint16_t failedLogins;
    uint32_t directoryRevision;
} VEV_GLOBAL_VARS;
VEV_ASSERT_SIZE(VEV_GLOBAL_VARS, 168);

/** A thread's private variables. */
typedef struct VEV_TASK_GLOBALS {
    VEV_GLOBAL_VARS* variables;
    void* mutex;
} VEV_TASK_GLOBALS;

/** Reads a variable. VEV_BAD_VARIABLE for an unknown id or too small a buffer; VEV_NO_REDIRECTOR without the driver. */
VEV_STATUS WINAPI VevGetGlobalVar(uint32_t id, void* buffer, uint32_t size);
/** Writes the first `length` bytes of a variable. */
VEV_STATUS WINAPI VevSetGlobalVar(uint32_t id, const void* data, uint32_t length);

/** The logged-in user's full name; empty when there is none. */
VEV_STATUS WINAPI VevGetUserName(char name[VEV_NAME_SIZE]);
VEV_STATUS WINAPI VevSetUserName(const char* name);
/** The logged-in user's credential; VEV_NOT_LOGGED_IN when there is none. */
VEV_STATUS WINAPI VevGetNonce(VEV_NONCE* nonce);
VEV_STATUS WINAPI VevSetNonce(const VEV_NONCE* nonce);

#define VEV_MESSAGES_POP_UP 0x01
/** Whether network messages pop up. */
VEV_STATUS WINAPI VevGetMsgFlags(uint8_t* flags);
VEV_STATUS WINAPI VevSetMsgFlags(uint32_t flags);
/** For how many seconds a network message stays. */
VEV_STATUS WINAPI VevGetMsgTimeout(uint32_t* seconds);
VEV_STATUS WINAPI VevSetMsgTimeout(uint32_t seconds);

#define VEV_LOCATION_SIZE 16
/** The three-letter code of the workstation's location, such as "USA". */
VEV_STATUS WINAPI VevGetIntlLoc(char location[VEV_LOCATION_SIZE]);

#define VEV_NO_DRIVE_Z VEV_STATUS_CODE(0xFFFF)
/** The port of the file service behind drive Z:. */
VEV_STATUS WINAPI VevGetDriveZPort(VEV_PORT* port);

/** The calling thread's private variables, or null. They stay valid after its logout, with nobody logged in. */
VEV_TASK_GLOBALS* WINAPI VevGetTaskGlobalBEp(void);
/** Gives the calling thread private variables, which stay the caller's. Non-zero when done. */
int WINAPI VevSetTaskGlobalBEp(VEV_TASK_GLOBALS* globals);
/** Gives the process variables of its own for the rest of its life, with nobody logged in. */
VEV_STATUS WINAPI VevDetachServiceBackend(void);

VEV_END_DECLARATIONS
