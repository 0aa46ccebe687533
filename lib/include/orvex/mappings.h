/* Drive letters mapped to file services, and printer ports mapped to print queues. */
#pragma once

#include "orvex/status.h"

VEV_BEGIN_DECLARATIONS

#define VEV_PROTECTION_NOT_SET VEV_STATUS_CODE(1)
#define VEV_DRIVE_IN_USE VEV_STATUS_CODE(53) /**< the letter belongs to something else, or cannot be defined */
#define VEV_DRIVE_HAS_OPEN_FILES VEV_STATUS_CODE(57)
/** Not a printer port, or a library of the client is missing. */
#define VEV_CLIENT_ERROR VEV_STATUS_CODE(4001)
#define VEV_PRINTER_NOT_MAPPED VEV_STATUS_CODE(4006)

/* Drives are numbered from 1 for A: to 26 for Z:. */
#define VEV_DRIVE_Z 26
#define VEV_DRIVE_ROOT_SIZE 128

/* Kinds of mapping */
#define VEV_MAPPING_USUAL 1
#define VEV_MAPPING_SYSTEM_DRIVE 2

/**
 * Maps a drive to a file service, with `root` as its top folder; an empty `service` removes the mapping. `force` is
 * for the redirector, which without it refuses while files are open. A `*drive` of 0 receives the highest free drive.
 */
VEV_STATUS WINAPI VevSetDriveMappingEx(uint32_t* drive, const char* service, const char* root, uint32_t force,
                                       uint16_t kind);
/** A usual mapping, by force. */
VEV_STATUS WINAPI VevSetDriveMapping(uint32_t drive, const char* service, const char* root);
/** What a drive is mapped to; fails when it is not mapped. */
VEV_STATUS WINAPI VevGetDriveMapping(uint32_t drive, char service[VEV_NAME_SIZE], char root[VEV_DRIVE_ROOT_SIZE]);
/** Removes a mapping. Only open files keep its letter. */
VEV_STATUS WINAPI VevDeleteDriveMapping(uint32_t drive, uint32_t force);

#define VEV_ALL_DRIVES 0
#define VEV_DRIVE_WITHOUT_LETTER 255 /**< stands for the files that were opened by their network path */
/** The number of files open on a drive, or on one of the two above; 0 when it cannot be told. */
uint32_t WINAPI VevGetOpenFileCount(uint32_t drive);

/* A printer port is "LPT1" to "LPT3", in any case and with or without a colon. */

/** Sends what is printed on a port to a queue, whose name is completed. */
VEV_STATUS WINAPI VevSetPrinterMapping(const char* port, const char* queue);
/** The queue of a port; VEV_PRINTER_NOT_MAPPED when it has none. */
VEV_STATUS WINAPI VevGetPrinterMapping(const char* port, char queue[VEV_NAME_SIZE]);
/** Gives a port back. */
VEV_STATUS WINAPI VevDeletePrinterMapping(const char* port);

/* Login profiles leave a protected mapping alone. Without a redirector nothing is protected. */
VEV_STATUS WINAPI VevGetDriveMappingProtection(uint32_t drive, uint32_t* isProtected);
VEV_STATUS WINAPI VevSetDriveMappingProtection(uint32_t drive, uint32_t protect);
VEV_STATUS WINAPI VevGetPrinterMappingProtection(const char* port, uint32_t* isProtected);
VEV_STATUS WINAPI VevSetPrinterMappingProtection(const char* port, uint32_t protect);

VEV_END_DECLARATIONS
