/* For services that run on a Windows NT server: the start-up check, the machine's settings, and the service's log. */
#pragma once

#include "orvex/status.h"

VEV_BEGIN_DECLARATIONS

/** Prints an error and ends the process unless the server software is installed, at revision 70000 to 89999. */
void WINAPI chkREV(void);

/*
 * The value database answers "Home", "OrvexData", "OrvexApp", "Revision", "DVSerialNumber" and "DVServerName" from the
 * machine's registry, and "PRODUCT", "PLATFORM" and "ORVEXADMIN" (the Windows user) by itself.
 */

/** A key's text, from malloc, or null. */
char* WINAPI VdbGet(const char* key);
/** A key, or with a `path` any value of that machine key, as stored. Returns 1, or 0 with a Windows error. */
int WINAPI VdbGetEx(const char* key, const char* path, void* buffer, uint32_t* size, uint32_t* error);

#define VEV_LOG_NOT_PREPARED VEV_STATUS_CODE(1)
#define VEV_LOG_BAD_EVENT VEV_STATUS_CODE(7703)
#define VEV_LOG_NO_MEMORY VEV_STATUS_CODE(7706)

/** The base name that discards the log. A null one sends it to the standard output. */
#define VEV_DISCARD_LOG ((const char*)~(uintptr_t)0)

/**
 * Starts the process's log in <baseName>0.log and <baseName>1.log, which take turns at `sizeLimit` bytes (0: never),
 * and lists it in the file SvcLogs of `indexFolder`. The masks come from the service's registry key.
 */
VEV_STATUS WINAPI VevInitSvcLog(const char* service, uint16_t unused, uint32_t sizeLimit, const char* indexFolder,
                                const char* logFolder, const char* baseName);

/* Levels. Those up to VEV_LEVEL_AUDIT_1 are logged as information, the others for debugging. */
#define VEV_LEVEL_AUDIT_0 0x1
#define VEV_LEVEL_SECURITY 0x2
#define VEV_LEVEL_MEDIA 0x4
#define VEV_LEVEL_FATAL 0x8
#define VEV_LEVEL_COMM_0 0x10
#define VEV_LEVEL_ERROR 0x100
#define VEV_LEVEL_AUDIT_1 0x200
#define VEV_LEVEL_COMM_1 0x400
#define VEV_LEVEL_AUDIT_2 0x10000
#define VEV_LEVEL_DEBUG_2 0x20000
#define VEV_LEVEL_DEBUG_3 0x1000000

/** Logs one line, formatted as by printf and cut to 478 characters. Does nothing before VevInitSvcLog. */
VEV_STATUS VevWriteSvcLog(uint32_t level, const char* format, ...);
/** Writes out what the log still holds in memory. */
void WINAPI VevFlushSvcLog(void);

/* The service's side of VevSetSLogMask and VevSetSEventMask. They return 1 when `service` is another's name. */
VEV_STATUS WINAPI s_SvcLogMask(void* call, const char* service, const uint32_t* mask);
VEV_STATUS WINAPI s_SvcEventMask(void* call, const char* service, const uint32_t* mask);

VEV_END_DECLARATIONS
