/* Running a user's login profile: the commands, kept in the directory, that set the workstation up after a login. */
#pragma once

#include "orvex/status.h"

VEV_BEGIN_DECLARATIONS

#define VEV_PROFILE_NOT_STARTED VEV_STATUS_CODE(4004) /**< the login service did not begin the profile's stream */
#define VEV_PROFILE_BROKEN_OFF VEV_STATUS_CODE(4005)  /**< it sent something else in the middle of it */
#define VEV_PROFILE_FAILED VEV_STATUS_CODE(4008)      /**< a command failed, or a profile could not be read */

/** Command codes. */
typedef enum VEV_PROFILE_COMMAND {
    VEV_CMD_SETDRIVE,
    VEV_CMD_SETPRINT,
    VEV_CMD_OPRINT,
    VEV_CMD_CD,
    VEV_CMD_PATH,
    VEV_CMD_TYPE,
    VEV_CMD_PROMPT,
    VEV_CMD_CHANGE_DRIVE,
    VEV_CMD_POSTLOGIN,
    VEV_CMD_SET,
    VEV_CMD_SETMAIL,
    VEV_CMD_SETCOLOR,
    VEV_CMD_SETMSGS,
    VEV_CMD_SETSEM,
    VEV_CMD_SETASYNCH,
    VEV_CMD_SET3270,
    VEV_CMD_SETB3270,
    VEV_CMD_SETNETB,
    VEV_CMD_DISPLAYMSG,
    VEV_CMD_INT2F,
    VEV_CMD_PRINTQ,
    VEV_CMD_BANNER,
    VEV_CMD_FIND_KEYWORD,
    VEV_CMD_LOGINMODE,
    VEV_CMD_USE = 29,
    VEV_CMD_IF,
    VEV_CMD_ENDIF,
    VEV_CMD_SETCLIENTTYPE,
    VEV_CMD_ENDUSE,
    VEV_CMD_UNKNOWN
} VEV_PROFILE_COMMAND;

/** Gets what a command has to say. The text lives only for the call. */
typedef void(WINAPI* VEV_PROFILE_MESSAGE)(uint32_t code, uint32_t isError, const char* text, void* userData);
/** Returns 0 to leave a command out. `context` is the group of the profile in which it stands. */
typedef int(WINAPI* VEV_PROFILE_FILTER)(uint32_t code, const char* name, const char* arguments, const char* context,
                                        void* userData);

/**
 * Runs a user's profile. In `skipMode` the commands that change the session are left out. `postProcess` then maps Z:,
 * announces the new environment and starts the POSTLOGIN programs. A failure under "LOGINMODE abort" logs the
 * workstation out. Either callback may be null. Returns VEV_PROFILE_FAILED, VEV_LOCKED_OUT, or 1822 when nobody is
 * logged in.
 */
VEV_STATUS WINAPI VevProcessProfileEx(const char* user, VEV_PROFILE_MESSAGE onMessage, VEV_PROFILE_FILTER filter,
                                      void* userData, uint32_t skipMode, uint32_t postProcess);
/** The same with every command, and with post-processing. */
VEV_STATUS WINAPI VevProcessProfile(const char* user, VEV_PROFILE_MESSAGE onMessage, void* userData, uint32_t skipMode);

VEV_END_DECLARATIONS
