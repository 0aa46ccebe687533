/* Logging in and out, and what else the login service offers. */
#pragma once

#include "orvex/directory.h"

VEV_BEGIN_DECLARATIONS

#define VEV_LOGIN_CLIENT_OUTDATED VEV_STATUS_CODE(1120) /**< the client must be updated first */
#define VEV_LOGIN_BAD_NAME VEV_STATUS_CODE(1803)
#define VEV_LOGIN_REFUSED VEV_STATUS_CODE(1817) /**< a wrong name or password */
#define VEV_LOGIN_NOT_ALLOWED VEV_STATUS_CODE(1818)
#define VEV_LOGIN_TOO_MANY_FAILURES VEV_STATUS_CODE(1819)
#define VEV_LOGIN_NO_SUCH_USER VEV_STATUS_CODE(1820)
#define VEV_ALREADY_LOGGED_IN VEV_STATUS_CODE(1822)
#define VEV_LOGIN_NO_SERVICE VEV_STATUS_CODE(1827)
#define VEV_LOGIN_NOT_ADMINISTRATOR VEV_STATUS_CODE(1831)
#define VEV_NOBODY_TO_LOG_OUT VEV_STATUS_CODE(1832)
#define VEV_LOGIN_NO_PRIVATE_STORE VEV_STATUS_CODE(1834)
#define VEV_LOCKED_OUT VEV_STATUS_CODE(0xFFFF) /**< another login, logout or profile did not end in time */

/* Password states */
#define VEV_PASSWORD_GOOD 0
#define VEV_PASSWORD_SHOULD_CHANGE 1
#define VEV_PASSWORD_MUST_CHANGE 2

/* Login kinds */
#define VEV_LOGIN_WORKSTATION 0
#define VEV_LOGIN_SERVICE 10

/** The registered window message that all top-level windows get after a login (wParam 1) and a logout (0). */
#define VEV_LOGIN_LOGOUT_MESSAGE "OXM_LoginLogout"

#define VEV_LAST_LOGIN_SIZE 26
#define VEV_LOCAL_LAST_LOGIN_SIZE 64

/**
 * Logs the workstation's user in and registers the computer in the directory. A partial `name` is completed from the
 * login search list, and receives the full name. `lastLogin` is optional. After three refusals in a row every attempt
 * is refused until VEV_VAR_FAILED_LOGINS is set to 0. The login profile is not run.
 */
VEV_STATUS WINAPI VevPcLogin(char name[VEV_NAME_SIZE], const char* password, uint16_t* passwordState,
                             char lastLogin[VEV_LAST_LOGIN_SIZE]);
/** Logs the user out, and takes back the drives, printers and environment changes of the login. */
VEV_STATUS WINAPI VevPcLogout(void);
/** Asks for name and password on the console and calls VevPcLogin. */
VEV_STATUS WINAPI VevLoginDialog(void);

/** Logs in like VevPcLogin, without counting, registering or telling; `lastLogin` is in the machine's format. */
VEV_STATUS WINAPI VevUserLogin(uint16_t kind, uint32_t clientVersion, char name[VEV_NAME_SIZE], const char* password,
                               uint16_t* passwordState, char lastLogin[VEV_LOCAL_LAST_LOGIN_SIZE]);
/**
 * The same, but hands the results to the caller and stores none. `loginPort` is a login service to try, or the null
 * port, and receives the one used. `password` is cleared.
 */
VEV_STATUS WINAPI VevUserLoginEx(uint16_t kind, uint32_t clientVersion, char name[VEV_NAME_SIZE], char* password,
                                 uint16_t* passwordState, char lastLogin[VEV_LOCAL_LAST_LOGIN_SIZE],
                                 VEV_PORT* loginPort, uint32_t* directorySession, VEV_NONCE* nonce);
/** Logs the user out and unmaps the drives; printers and the environment stay. */
VEV_STATUS WINAPI VevUserLogout(void);

/** Logs a service process in. From then on it has workstation variables of its own. */
VEV_STATUS WINAPI VevLogin(const char* name, const char* password);
/** Gives the stored credential back. */
VEV_STATUS WINAPI VevLogout(void);
/** Gives any credential back, without waiting for an answer. */
VEV_STATUS WINAPI VevNonceLogout(const VEV_NONCE* nonce);
/** Lets the calling thread of a service act for a user, in place of the last one, with variables of its own. */
VEV_STATUS WINAPI VevLoginServiceUser(const char* name, const char* password, uint16_t kind);
VEV_STATUS WINAPI VevLogoutServiceUser(void);

/** Takes the machine-wide mutex named by `prefix` and the logged-in user. Returns its HANDLE, or null. */
void* WINAPI VevLockoutOtherUsers(const char* prefix, uint32_t milliseconds);
/** Releases and closes it. Non-zero when done. */
int WINAPI VevReleaseLockout(void* mutex);

/** Takes back what login profiles changed in the user's environment. Returns a Windows error code. */
int32_t WINAPI EnvironmentCleanup(void);
/** Tells all windows when this process has changed the user's environment; non-zero when it did so. */
int32_t WINAPI UpdateEnvironmentChanges(void);

#define VEV_PROFILE_VALUE_SIZE 255
#define VEV_PROFILE_TEXT_SIZE 32

/** The value that a keyword of at most 15 characters has in a user's login profile, and the service's remark on it. */
VEV_STATUS WINAPI VevGetDvProfileEntry(const char* user, const char* keyword, char value[VEV_PROFILE_VALUE_SIZE],
                                       char text[VEV_PROFILE_TEXT_SIZE]);
/** The same, with three conditions for the login service to read the profile under. */
VEV_STATUS WINAPI VevGetDvProfileEntryEx(const char* user, const char* keyword, uint16_t a, uint16_t b, uint16_t c,
                                         char value[VEV_PROFILE_VALUE_SIZE], char text[VEV_PROFILE_TEXT_SIZE]);

typedef struct VEV_USER_PORT {
    uint16_t first;
    VEV_PORT port;
    uint32_t value;
    uint16_t last;
} VEV_USER_PORT;

typedef struct VEV_USER_PORTS {
    uint16_t count;
    VEV_USER_PORT entries[11];
} VEV_USER_PORTS;
VEV_ASSERT_SIZE(VEV_USER_PORTS, 266);

typedef struct VEV_PHYS_LOC {
    char name[16];
    char location[32];
    uint8_t first;
    uint8_t second;
    VEV_PORT port;
} VEV_PHYS_LOC;
VEV_ASSERT_SIZE(VEV_PHYS_LOC, 66);

/* A null `loginPort` means any login service; the null port receives the one found. */

/** Where a user is logged in. */
VEV_STATUS WINAPI VevGetUserPorts(const VEV_DV_SESS* session, VEV_PORT* loginPort, const char* user,
                                  VEV_USER_PORTS* ports);
/** Has the login service read a user's capabilities afresh. */
VEV_STATUS WINAPI VevResetCaps(VEV_PORT* loginPort, const char* user, uint16_t value);
/** Where the machine of a port is attached to the network. */
VEV_STATUS WINAPI VevGetPhysicalLoc(VEV_PORT* loginPort, const VEV_PORT* asked, VEV_PHYS_LOC* location);

/** Logs a user out everywhere, as an administrator of the user's group; a message gives `delay` milliseconds' notice.
 */
VEV_STATUS WINAPI VevKillLogin(const char* user, uint16_t delay, const char* message);
/** Sends the first 80 characters of a message to a user, without waiting for an answer. */
VEV_STATUS WINAPI VevSendUserMsg(const char* recipient, const char* message);
/** Who is logged in at the workstation of a port. */
VEV_STATUS WINAPI VevGetRemoteUserName(const VEV_PORT* port, char name[VEV_NAME_SIZE]);

VEV_END_DECLARATIONS
