/* The workstation service, and the network messages that it hands to programs. */
#pragma once

#include "orvex/status.h"
#include "orvex/workstation_service.h"

VEV_BEGIN_DECLARATIONS

#define VEV_CLIENT_NOT_RUNNING VEV_STATUS_CODE(4011)

/**
 * 1 when the workstation service runs or is paused, else 0. It is asked `polls` + 1 times, a second apart, and runs
 * when any answer says so; with `polls` 0 a process that has found it running does not ask again.
 */
int WINAPI VevIsClientRunning(int32_t polls);

/** The registered message that receivers post to all top-level windows, and its wParam. */
#define OXM_POPMSG_UPDATE "OXM_POPMSG_UPDATE"
/** lParam is a VEV_NETMSG_BODY in the receiver's process, valid until 32 more messages have come. */
#define VEV_POPMSG_ARRIVED 1
/** The receiver has ended; lParam says why. */
#define VEV_POPMSG_FAILED 2
/** The receiver was told to quit. */
#define VEV_POPMSG_ENDED 3

/**
 * Starts a thread that receives network messages under a name of at most 15 characters; null stands for
 * VEV_NETMSG_DEFAULT_RECEIVER. Without a handler each message is posted as VEV_POPMSG_ARRIVED. Returns 0 or a Windows
 * error.
 */
uint32_t WINAPI VevRegisterPopMsgHandler(const char* name, VEV_NETMSG_CALLBACK handler);
/** Ends the receiver of that name. Always 0. */
VEV_STATUS WINAPI VevUnregisterPopMsgHandler(const char* name);
/** Has the workstation service pass a text to the receivers, with `mode` as its flags. Always 0. */
VEV_STATUS WINAPI VevSendLocalMsgEx(const char* text, int8_t mode);
/** The same with mode 2. */
VEV_STATUS WINAPI VevSendLocalMsg(const char* text);

VEV_END_DECLARATIONS
