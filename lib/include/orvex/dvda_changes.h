/* Changes to a directory-assistance service: local change files, and the change service that takes and gives them. */
#pragma once

#include "orvex/dvda.h"

VEV_BEGIN_DECLARATIONS

/* Inclusion files and reports */
#define VEV_DVDA_LINE_TOO_LONG VEV_STATUS_CODE(1901)
#define VEV_DVDA_ADDRESS_TOO_LONG VEV_STATUS_CODE(1902)
#define VEV_DVDA_DESCRIPTION_TOO_LONG VEV_STATUS_CODE(1903)
#define VEV_DVDA_LABEL_TOO_LONG VEV_STATUS_CODE(1904)
#define VEV_DVDA_LABEL_EXPECTED VEV_STATUS_CODE(1905)
#define VEV_DVDA_UNKNOWN_KEYWORD VEV_STATUS_CODE(1906)
#define VEV_DVDA_BAD_FILE_NAME VEV_STATUS_CODE(1907)
#define VEV_DVDA_CANNOT_CREATE VEV_STATUS_CODE(1908)
#define VEV_DVDA_NO_IMAGE VEV_STATUS_CODE(1950)
#define VEV_DVDA_REPORT_NOT_WRITTEN VEV_STATUS_CODE(2224)
#define VEV_DVDA_NO_MORE_DATA VEV_STATUS_CODE(2230)
#define VEV_DVDA_INCLUSIONS_NOT_WRITTEN VEV_STATUS_CODE(1)
#define VEV_DVDA_INCLUSIONS_NOT_READ VEV_STATUS_CODE(65535)

/* Change files */
#define VEV_DA_NO_CHANGES VEV_STATUS_CODE(2275)
#define VEV_DA_NO_ENTRY VEV_STATUS_CODE(2276) /**< also the end of the entries */
#define VEV_DA_CANNOT_OPEN VEV_STATUS_CODE(2277)
#define VEV_DA_UPLOAD_FAILED VEV_STATUS_CODE(2278)
#define VEV_DA_UNREACHABLE VEV_STATUS_CODE(2279)
#define VEV_DA_FAILED VEV_STATUS_CODE(2280)
#define VEV_DA_REFUSED VEV_STATUS_CODE(2281)
#define VEV_DA_BAD_VERSION VEV_STATUS_CODE(2282)
#define VEV_DA_DAMAGED VEV_STATUS_CODE(2283)
#define VEV_DA_BAD_HANDLE VEV_STATUS_CODE(2284) /**< also one that is open in the other mode */
#define VEV_DA_BAD_ARGUMENT VEV_STATUS_CODE(2285)
#define VEV_DA_NO_ROOM VEV_STATUS_CODE(2287)

/** An open change file. It serves one thread at a time, and only the login that opened it. */
typedef struct VEV_DA_CNG_FILE {
    uint8_t opaque[128];
} VEV_DA_CNG_FILE;
VEV_ASSERT_SIZE(VEV_DA_CNG_FILE, 128);

/* Modes */
#define VEV_DA_READ 1
#define VEV_DA_WRITE 2

/* Entry flags; the other bits are the caller's. */
#define VEV_DA_ENTRY_DELETED 0x00000001u
#define VEV_DA_ENTRY_APPEND 0x10000000u    /**< do not look for an entry of the same name */
#define VEV_DA_ENTRY_KEYED 0x20000000u     /**< the entry's value is part of its key */
#define VEV_DA_ENTRY_LONG_FORM 0x80000000u /**< read, never written */

/** The block offset of an entry without attributes. */
#define VEV_DA_NO_BLOCK 0xFFFFFFFFu
#define VEV_DA_MIN_BLOCK_SIZE 36
#define VEV_DA_MAX_VALUE_SIZE 4096

/* `option` is the character set of the caller's names and texts, as in a directory session; 5 converts nothing. */

/** Creates or empties a file and opens it for writing. `first` must be 0 and `second` 1. */
VEV_STATUS WINAPI VevInitDaCngFile(VEV_DA_CNG_FILE* file, uint8_t option, const char* path, uint32_t first,
                                   uint32_t second, uint32_t third);
/** Opens a file that exists. */
VEV_STATUS WINAPI VevOpenDaCngFile(VEV_DA_CNG_FILE* file, uint8_t option, uint32_t mode, const char* path);
/** Closes the file, also after a logout. It is complete after every write, and can be sent while it is still open. */
VEV_STATUS WINAPI VevCloseDaCngFile(VEV_DA_CNG_FILE* file);

/** Adds an entry, or replaces or marks deleted the one of that name. `first` must be 0 and `second` 1. */
VEV_STATUS WINAPI VevPutDaCngEntry(VEV_DA_CNG_FILE* file, const char* name, uint32_t first, uint32_t second,
                                   uint32_t third, uint32_t flags, uint32_t value, uint32_t* offset);
/** The next entry, deleted ones included. */
VEV_STATUS WINAPI VevGetDaNextCngEntry(VEV_DA_CNG_FILE* file, char name[VEV_NAME_SIZE], uint32_t* first,
                                       uint32_t* second, uint32_t* third, uint32_t* flags, uint32_t* value,
                                       uint32_t* blockOffset);

/** Makes an empty attribute block of a buffer of `*size` bytes. */
VEV_STATUS WINAPI VevInitDaAttrBlock(VEV_DA_CNG_FILE* file, void* block, uint32_t* size);
/** Adds a value of `count` elements to a block. */
VEV_STATUS WINAPI VevPutDaAttrEntry(VEV_DA_CNG_FILE* file, void* block, uint32_t vendor, uint32_t attribute,
                                    uint16_t type, uint32_t operation, uint16_t count, const void* data);
/** The number of values in a block. */
VEV_STATUS WINAPI VevCountDaAttrEntry(VEV_DA_CNG_FILE* file, const void* block, uint32_t* count);
/** A block's values, ordered by vendor and attribute. `count` is the room in elements, then the value's count. */
VEV_STATUS WINAPI VevGetDaAttrEntry(VEV_DA_CNG_FILE* file, const void* block, uint32_t index, uint32_t* vendor,
                                    uint32_t* attribute, uint32_t* type, uint32_t* operation, uint32_t* count,
                                    void* data);
/** Gives a block to the entry at `entryOffset`, or with 0 to the one called `name`, which must have none yet. */
VEV_STATUS WINAPI VevPutDaAttrBlock(VEV_DA_CNG_FILE* file, const char* name, uint32_t entryOffset, void* block);
/** Reads the block at `blockOffset`, or with 0 that of the entry called `name`, into a buffer of `*size` bytes. */
VEV_STATUS WINAPI VevGetDaAttrBlock(VEV_DA_CNG_FILE* file, const char* name, uint32_t blockOffset, void* block,
                                    uint32_t* size);

typedef void* (*VEV_DA_ALLOCATE)(size_t size);
typedef void (*VEV_DA_RELEASE)(void* block);
/** Records two routines in the handle. The library's own allocations do not use them. */
VEV_STATUS WINAPI VevSetDaMemCalls(VEV_DA_CNG_FILE* file, VEV_DA_ALLOCATE allocate, VEV_DA_RELEASE release);

/* The change service gives the numbered values, kinds, cursors and options below their meaning. */

/** Sends a change file. `first` must be 0 and `second` 1; `modify` marks changes to entries that exist. */
VEV_STATUS WINAPI VevPutDaCngFile(VEV_DVDA_SESSION session, const char* path, uint32_t first, uint32_t second,
                                  uint16_t mergeOption, int modify);
/** Fetches a change file. After a failure the local file is as it was. */
VEV_STATUS WINAPI VevGetDaCngFile(VEV_DVDA_SESSION session, const char* path, uint32_t value1, uint32_t value2,
                                  uint32_t value3, uint32_t* value4, uint32_t* value5);
/** Writes the service's change report to a file, whose name is trimmed in place and must hold no blank. */
VEV_STATUS WINAPI VevGetDvdaChanges(VEV_DVDA_SESSION session, char* fileName, uint16_t* cursor, uint8_t kind);
/** Writes the service's inclusion list to a file, named likewise. */
VEV_STATUS WINAPI VevGetDvdaInclusion(VEV_DVDA_SESSION session, char* fileName, uint16_t* cursor, uint16_t kind);
/** Checks a file of LABEL, DESC and ADDR lines and sends it. After a refusal `*lines` is the faulty line's number. */
VEV_STATUS WINAPI VevSetDvdaInclusion(VEV_DVDA_SESSION session, const char* path, uint32_t* lines);
/** Has the service on the server of `service` rebuild its database. */
VEV_STATUS WINAPI VevRebuildDvda(const VEV_PORT* service, uint16_t kind);

VEV_END_DECLARATIONS
