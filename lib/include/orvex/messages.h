/* The workstation service, and the network messages that it hands to programs. */
#pragma once

#include "orvex/status.h"

VEV_BEGIN_DECLARATIONS

#define VEV_CLIENT_NOT_RUNNING VEV_STATUS_CODE(4011)

/**
 * 1 when the workstation service runs, else 0. It is asked `polls` + 1 times, a second apart, and runs when any answer
 * says so; with `polls` 0 the process's last result stands, if it has one.
 */
int WINAPI VevIsClientRunning(int32_t polls);

VEV_END_DECLARATIONS
