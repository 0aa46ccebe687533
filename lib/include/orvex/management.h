/*
 * Network management (ORXNSM32): what all its calls share, and a server's configuration and statistics.
 *
 * The reading calls take the same seven arguments:
 *
 *   level     in: the form of the records that the caller wants; out: the form that it got. A server that has only
 *             the older agent answers at VEV_NSM_LEVEL_OLDER, with the records whose names end in _1.
 *   server    whom to ask
 *   selector  what to read
 *   buffer    receives the answer; every pointer in the answer points into this buffer
 *   size      of the buffer
 *   needed    the size of the answer, also with VEV_NSM_BUFFER_TOO_SMALL
 *   cursor    0 at first; repeat the call while it succeeds and leaves the cursor other than 0
 *
 * Fields called "opaque" are passed on as the server sends them.
 */
#pragma once

#include "orvex/status.h"

VEV_BEGIN_DECLARATIONS

#define VEV_NSM_BAD_LEVEL VEV_STATUS_CODE(5901)
#define VEV_NSM_BUFFER_TOO_SMALL VEV_STATUS_CODE(5904)
#define VEV_NSM_UNKNOWN_SELECTOR VEV_STATUS_CODE(5905)
#define VEV_NSM_UNKNOWN_CLASS VEV_STATUS_CODE(5906)
#define VEV_NSM_NOT_AT_THIS_LEVEL VEV_STATUS_CODE(5907)
#define VEV_NSM_NO_SUCH_SERVICE VEV_STATUS_CODE(5908)
#define VEV_NSM_BAD_SERVER VEV_STATUS_CODE(5909)
#define VEV_NSM_NO_FIGURES_YET VEV_STATUS_CODE(5910)
#define VEV_NSM_NO_MEMORY VEV_STATUS_CODE(5911)
#define VEV_NSM_NO_SUCH_SLOT VEV_STATUS_CODE(5912)
#define VEV_NSM_NO_SUCH_LINE VEV_STATUS_CODE(5913)
#define VEV_NSM_NOT_SUPPORTED VEV_STATUS_CODE(5914)
#define VEV_NSM_TOO_MANY_ATTRIBUTES VEV_STATUS_CODE(5922)

#define VEV_NSM_LEVEL_OLDER 1
#define VEV_NSM_LEVEL_CURRENT 2
#define VEV_NSM_LEVEL_EXTENDED 3 /**< the current agent, with the longer records where there are any */

/** A server, by the first of these that is set: port (its network number is not 0), number, name. */
typedef struct VEV_NSM_SERVER {
    char name[16];
    uint32_t number; /**< its network number, which is its serial number */
    VEV_PORT port;
} VEV_NSM_SERVER;
VEV_ASSERT_SIZE(VEV_NSM_SERVER, 36);

/** The head of a list. The entries follow it directly. */
typedef struct VEV_NSM_LIST {
    uint16_t count;
    void* entries;
} VEV_NSM_LIST;
VEV_ASSERT_SIZE(VEV_NSM_LIST, 6);

/*
 * Type codes of the values that describe themselves. Other codes have the same forms:
 * u16 also 3, 4, 6, 8, 13, 14, 16, 25, 28, 29; u32 also 5, 7, 15, 17, 26, 30, 31; counted bytes also 11, 12, 22 to 24.
 */
#define VEV_NSM_TYPE_U16 1
#define VEV_NSM_TYPE_U32 2
#define VEV_NSM_TYPE_BYTE 9
#define VEV_NSM_TYPE_TEXT 10 /**< terminated */
#define VEV_NSM_TYPE_SIX_BYTES 18
#define VEV_NSM_TYPE_WORDS 19 /**< a u16 count, then that many u16 */
#define VEV_NSM_TYPE_BYTES 20 /**< a u16 length, then the bytes */
#define VEV_NSM_TYPE_FOUR_BYTES 21
#define VEV_NSM_TYPE_NAME 27 /**< a terminated text that the server's message file may translate */

/** An entry of a list of typed values. */
typedef struct VEV_NSM_VALUE {
    uint16_t type;
    uint16_t id;
    uint16_t length;
    void* value;
} VEV_NSM_VALUE;
VEV_ASSERT_SIZE(VEV_NSM_VALUE, 10);

/** The head of a list of names, which belong in their order to the entries of a list of values. */
typedef struct VEV_NSM_NAMES {
    char* group;
    char* messageFile;
    uint16_t count;
    void* entries; /**< an array of char*, or of VEV_NSM_COLUMN where the call says so */
    char groupText[32];
    char messageFileText[32];
} VEV_NSM_NAMES;
VEV_ASSERT_SIZE(VEV_NSM_NAMES, 78);

/** Messages or frames counted by an interface, line or protocol. */
typedef struct VEV_NSM_TRAFFIC {
    uint32_t received;
    uint32_t sent;
    uint32_t receiveErrors;
    uint32_t sendErrors;
    uint16_t valid; /**< which of the four are counted */
} VEV_NSM_TRAFFIC;
VEV_ASSERT_SIZE(VEV_NSM_TRAFFIC, 18);

#define VEV_NSM_RECEIVED_VALID 0x1
#define VEV_NSM_SENT_VALID 0x2
#define VEV_NSM_RECEIVE_ERRORS_VALID 0x4
#define VEV_NSM_SEND_ERRORS_VALID 0x8

typedef struct VEV_NSM_VERSION {
    uint32_t major;
    uint32_t number;
    uint32_t reserved[2];
} VEV_NSM_VERSION;
VEV_ASSERT_SIZE(VEV_NSM_VERSION, 16);

/** The version of the library. */
VEV_STATUS WINAPI VevGetNsmVersion(VEV_NSM_VERSION* version);

/* Classes of VevGetSvrInfo, and their answers */
#define VEV_SVR_INFO_IDENTITY 1      /**< VEV_SVR_INFO or VEV_SVR_INFO_1 */
#define VEV_SVR_INFO_CACHE 2         /**< VEV_SVR_CACHE_INFO */
#define VEV_SVR_INFO_KERNEL 3        /**< VEV_SVR_KERNEL_INFO; not at level 1 */
#define VEV_SVR_INFO_PROTOCOLS 4     /**< VEV_SVR_PROTOCOL_INFO */
#define VEV_SVR_INFO_SERVICES 5      /**< a list of VEV_SVR_SERVICE, page by page */
#define VEV_SVR_INFO_SIZED_ITEMS 6   /**< a list of VEV_SVR_ITEM, such as disks, with their sizes divided by 1024 */
#define VEV_SVR_INFO_COUNTED_ITEMS 7 /**< a list of VEV_SVR_ITEM */
#define VEV_SVR_INFO_PROCESSORS 9    /**< a uint16_t; leaves `needed` alone when it fits; not at level 1 */

typedef struct VEV_SVR_INFO_1 {
    char name[16];
    uint32_t network;
    uint32_t revision;
    char revisionText[32];
    uint32_t opaque;
} VEV_SVR_INFO_1;
VEV_ASSERT_SIZE(VEV_SVR_INFO_1, 60);

#define VEV_PROCESSOR_OTHER 1
#define VEV_PROCESSOR_386 2
#define VEV_PROCESSOR_486 3
#define VEV_PLATFORM_KVS 2
#define VEV_PLATFORM_OTHER 3

typedef struct VEV_SVR_INFO {
    char name[16];
    uint32_t network;
    uint32_t revision;
    char revisionText[32];
    uint32_t opaque;
    uint16_t processorType;
    uint16_t platformKind;
    char platform[32];
    uint16_t opaque2;
    char opaqueText[32];
    uint32_t opaque3;
    char opaqueText2[32];
    uint32_t opaque4;
    uint32_t opaque5;
} VEV_SVR_INFO;
VEV_ASSERT_SIZE(VEV_SVR_INFO, 174);

typedef struct VEV_SVR_CACHE_INFO {
    uint32_t totalKb;
    uint16_t bufferKb;
} VEV_SVR_CACHE_INFO;
VEV_ASSERT_SIZE(VEV_SVR_CACHE_INFO, 6);

typedef struct VEV_SVR_KERNEL_INFO {
    uint16_t format;
    uint16_t opaque;
    uint16_t inodes;
    uint16_t openFiles;
    uint16_t opaque2;
    uint16_t processes;
    uint16_t opaque3[2];
    uint32_t processSpaceKb;
    uint32_t swapBlocks; /**< of 512 bytes */
} VEV_SVR_KERNEL_INFO;
VEV_ASSERT_SIZE(VEV_SVR_KERNEL_INFO, 24);

typedef struct VEV_SVR_PROTOCOL {
    uint16_t id;
    char name[16];
} VEV_SVR_PROTOCOL;
VEV_ASSERT_SIZE(VEV_SVR_PROTOCOL, 18);

typedef struct VEV_SVR_FAMILY {
    uint16_t id;
    char name[16];
    uint16_t protocolCount;
    VEV_SVR_PROTOCOL* protocols;
} VEV_SVR_FAMILY;
VEV_ASSERT_SIZE(VEV_SVR_FAMILY, 24);

typedef struct VEV_SVR_PROTOCOL_INFO {
    uint32_t opaque;
    uint16_t opaque2;
    uint16_t familyCount;
    VEV_SVR_FAMILY* families;
} VEV_SVR_PROTOCOL_INFO;
VEV_ASSERT_SIZE(VEV_SVR_PROTOCOL_INFO, 12);

typedef struct VEV_SVR_SERVICE {
    char name[VEV_NAME_SIZE];
    uint16_t type;
} VEV_SVR_SERVICE;
VEV_ASSERT_SIZE(VEV_SVR_SERVICE, 66);

typedef struct VEV_SVR_ITEM {
    char name[14];
    uint16_t value;
} VEV_SVR_ITEM;
VEV_ASSERT_SIZE(VEV_SVR_ITEM, 16);

/** A part of a server's configuration. Levels 1 and 2. */
VEV_STATUS WINAPI VevGetSvrInfo(uint32_t* level, const VEV_NSM_SERVER* server, const uint16_t* infoClass, void* buffer,
                                uint16_t size, uint16_t* needed, uint32_t* cursor);

/* Classes of VevGetSvrStats, and their answers */
#define VEV_SVR_STATS_OS 1          /**< VEV_SVR_OS_STATS or VEV_SVR_OS_STATS_1 */
#define VEV_SVR_STATS_FILE_SYSTEM 2 /**< VEV_SVR_FS_STATS */
#define VEV_SVR_STATS_DISKS 3       /**< a list of VEV_SVR_DISK_STATS or VEV_SVR_DISK_STATS_1 */
#define VEV_SVR_STATS_RESOURCES 4   /**< VEV_SVR_RESOURCE_STATS */
#define VEV_SVR_STATS_COUNTERS 5    /**< VEV_SVR_OS_COUNTERS; not at level 1 */

/** Loads are in hundredths. Averages are over five minutes unless their names say otherwise. */
typedef struct VEV_SVR_OS_STATS {
    uint32_t opaque;
    uint32_t cpuLoad1;
    uint32_t cpuLoad5;
    uint32_t cpuLoad15;
    uint32_t messageLoad1;
    uint32_t opaque2[2];
    uint32_t swapLoad15;
    uint16_t cacheHitPercent;
    uint16_t bufferUse;
    uint32_t messagesIn;
    uint32_t messagesOut;
    uint32_t messagesDropped;
    uint32_t cpuUser;
    uint32_t cpuSystem;
    uint32_t cpuWaiting;
    uint32_t cpuIdle;
    uint32_t runQueueLength;
    uint32_t runQueueOccupied;
    uint32_t swapQueueLength;
    uint32_t swapQueueOccupied;
    uint32_t pagesSwappedIn;  /**< tenths */
    uint32_t pagesSwappedOut; /**< tenths */
    uint32_t processSwitches; /**< tenths, per second */
    uint32_t systemCalls;     /**< tenths, per second */
    uint32_t readCacheHits;
    uint32_t writeCacheHits;
    uint32_t reads;      /**< tenths, per second */
    uint32_t writes;     /**< tenths, per second */
    uint32_t pageFaults; /**< tenths, per second */
    uint32_t freeMemoryKb;
    uint32_t opaque3;
    uint32_t freeSwapBlocks;
    uint32_t processes;
    uint32_t inodesInUse;
    uint32_t filesInUse;
} VEV_SVR_OS_STATS;
VEV_ASSERT_SIZE(VEV_SVR_OS_STATS, 140);

typedef struct VEV_SVR_OS_STATS_1 {
    uint32_t cpuLoad1;
    uint32_t cpuLoad5;
    uint32_t cpuLoad15;
    uint32_t messageLoad1;
    uint32_t swapLoad15;
    uint16_t cacheHitPercent;
    uint16_t bufferUse;
    uint32_t messagesIn;
    uint32_t messagesOut;
    uint32_t messagesDropped;
} VEV_SVR_OS_STATS_1;
VEV_ASSERT_SIZE(VEV_SVR_OS_STATS_1, 36);

typedef struct VEV_SVR_FS_STATS {
    uint16_t openFiles;
    uint16_t opens;
    uint16_t recordLocks;
    uint16_t cacheHitPercent;
    uint32_t cacheMisses;
    uint16_t maxOpenFiles;
    uint16_t maxOpens;
    uint16_t maxRecordLocks;
} VEV_SVR_FS_STATS;
VEV_ASSERT_SIZE(VEV_SVR_FS_STATS, 18);

#define VEV_DISK_UP 1

typedef struct VEV_SVR_DISK_STATS {
    uint32_t opaque;
    char name[14];
    uint32_t capacityKb;
    uint16_t blockSize; /**< 0 when the server does not tell */
    uint32_t percentUsed;
    uint16_t status; /**< likewise */
    uint32_t readsAndWrites;
    uint32_t otherOperations;
    uint32_t unloggedErrors;
    uint32_t blocksTransferred;
    uint32_t responseTime;
    uint32_t activeTime;
    uint32_t busy;        /**< tenths */
    uint32_t queueLength; /**< tenths */
    uint32_t requests;    /**< tenths, per second */
    uint32_t blocks;      /**< tenths, per second */
    uint32_t waitMilliseconds;
    uint32_t serviceMilliseconds;
} VEV_SVR_DISK_STATS;
VEV_ASSERT_SIZE(VEV_SVR_DISK_STATS, 78);

typedef struct VEV_SVR_DISK_STATS_1 {
    char name[14];
    uint32_t capacityKb;
    uint16_t blockSize;
    uint32_t percentUsed;
    uint16_t opaque;
    uint32_t counters[4];
} VEV_SVR_DISK_STATS_1;
VEV_ASSERT_SIZE(VEV_SVR_DISK_STATS_1, 42);

typedef struct VEV_SVR_RESOURCE_STATS {
    uint16_t opaque[3];
    uint32_t opaque2;
} VEV_SVR_RESOURCE_STATS;
VEV_ASSERT_SIZE(VEV_SVR_RESOURCE_STATS, 10);

typedef struct VEV_SVR_COUNTER_ROW {
    uint32_t counters[8];
} VEV_SVR_COUNTER_ROW;
VEV_ASSERT_SIZE(VEV_SVR_COUNTER_ROW, 32);

typedef struct VEV_SVR_OS_COUNTERS {
    uint32_t counters[44];
    VEV_NSM_LIST rows; /**< of VEV_SVR_COUNTER_ROW */
} VEV_SVR_OS_COUNTERS;
VEV_ASSERT_SIZE(VEV_SVR_OS_COUNTERS, 182);

/** A class of a server's statistics. Levels 1 to 3. */
VEV_STATUS WINAPI VevGetSvrStats(uint32_t* level, const VEV_NSM_SERVER* server, const uint16_t* statsClass,
                                 void* buffer, uint16_t size, uint16_t* needed, uint32_t* cursor);

VEV_END_DECLARATIONS
