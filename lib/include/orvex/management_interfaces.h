/* A server's LAN cards and serial lines. management.h explains the arguments. */
#pragma once

#include "orvex/management.h"

VEV_BEGIN_DECLARATIONS

/** The only class of VevGetLanIfInfo: a list of VEV_LAN_IF_INFO or, at level 1, of VEV_LAN_IF_INFO_1. */
#define VEV_LAN_INFO_INTERFACES 2

typedef struct VEV_LAN_IF_INFO_1 {
    uint16_t slot;
    uint16_t type;
    char name[64];
    uint8_t address[6];
    uint8_t addressLength;
} VEV_LAN_IF_INFO_1;
VEV_ASSERT_SIZE(VEV_LAN_IF_INFO_1, 75);

typedef struct VEV_LAN_IF_INFO {
    uint16_t slot;
    uint16_t type;
    char name[64];
    uint8_t address[6];
    uint8_t addressLength;
    uint16_t opaque;
} VEV_LAN_IF_INFO;
VEV_ASSERT_SIZE(VEV_LAN_IF_INFO, 77);

/** The LAN interfaces. Levels 1 and 2; the level that comes back tells the size of the entries. */
VEV_STATUS WINAPI VevGetLanIfInfo(uint32_t* level, const VEV_NSM_SERVER* server, const uint16_t* infoClass,
                                  void* buffer, uint16_t size, uint16_t* needed, uint32_t* cursor);

/* Kinds of VevGetLanIfStats, and their answers */
#define VEV_LAN_STATS_VALUES 1  /**< a list of VEV_NSM_VALUE or, at level 1, of uint32_t */
#define VEV_LAN_STATS_NAMES 3   /**< VEV_NSM_NAMES; not at level 1 */
#define VEV_LAN_STATS_SUMMARY 5 /**< a list of VEV_LAN_IF_SUMMARY for all slots */

typedef struct VEV_LAN_SELECTOR {
    uint16_t kind;
    uint16_t slot;
    char instance[16]; /**< at level 3: one of several interfaces in the slot, or empty */
} VEV_LAN_SELECTOR;
VEV_ASSERT_SIZE(VEV_LAN_SELECTOR, 20);

typedef struct VEV_LAN_IF_SUMMARY {
    uint16_t slot;
    uint16_t type;
    char name[64];
    VEV_NSM_TRAFFIC traffic;
} VEV_LAN_IF_SUMMARY;
VEV_ASSERT_SIZE(VEV_LAN_IF_SUMMARY, 86);

/** The statistics of one LAN interface, or a summary of all. Levels 1 to 3. */
VEV_STATUS WINAPI VevGetLanIfStats(uint32_t* level, const VEV_NSM_SERVER* server, const VEV_LAN_SELECTOR* selector,
                                   void* buffer, uint16_t size, uint16_t* needed, uint32_t* cursor);

/* Kinds of VevGetSerialIfStats, and their answers */
#define VEV_SERIAL_STATS_LINES 1    /**< a list of VEV_SERIAL_LINE_STATS */
#define VEV_SERIAL_STATS_CIRCUITS 2 /**< a list of VEV_X25_STATS or VEV_X25_STATS_1 */
#define VEV_SERIAL_STATS_SUMMARY 3  /**< a list of VEV_SERIAL_SUMMARY for all lines */

typedef struct VEV_SERIAL_SELECTOR {
    uint16_t kind;
    uint16_t slot; /**< 0 for all */
    uint16_t line; /**< from 1; 0 for all of the slot */
} VEV_SERIAL_SELECTOR;
VEV_ASSERT_SIZE(VEV_SERIAL_SELECTOR, 6);

/* What a line is assigned to */
#define VEV_LINE_ATE 1
#define VEV_LINE_ASYNCH 7
#define VEV_LINE_HDLC 8
#define VEV_LINE_X25 9
#define VEV_LINE_SDLC 10
#define VEV_LINE_BSC 11
#define VEV_LINE_APPC 12

typedef struct VEV_SERIAL_LINE_STATS {
    uint16_t slot;
    uint16_t line;
    uint16_t assignment;
    uint32_t framesReceived;
    uint32_t framesSent;
    uint32_t framesResent;
    uint32_t crcErrors;
    uint32_t drops;
    uint32_t underruns;
    uint32_t overruns;
    uint32_t framingErrors;
} VEV_SERIAL_LINE_STATS;
VEV_ASSERT_SIZE(VEV_SERIAL_LINE_STATS, 38);

typedef struct VEV_X25_STATS {
    uint32_t reserved;
    uint16_t slot;
    uint16_t line;
    uint16_t session;
    uint16_t channel;
    uint8_t remoteAddress[16]; /**< X.121 */
    uint16_t opaque;
    uint32_t messagesIn;
    uint32_t messagesOut;
    uint32_t errorsIn;
    uint32_t errorsOut;
    uint32_t packetsOut;
    uint32_t packetsUnacknowledged;
    uint32_t bytesOut;
    uint32_t bytesUnacknowledged;
    uint32_t packetsIn;
    uint32_t bytesIn;
    uint32_t resetsIn;
    uint32_t resetsOut;
} VEV_X25_STATS;
VEV_ASSERT_SIZE(VEV_X25_STATS, 78);

typedef struct VEV_X25_STATS_1 {
    uint16_t reserved[2];
    uint16_t slot;
    uint32_t counters[12];
} VEV_X25_STATS_1;
VEV_ASSERT_SIZE(VEV_X25_STATS_1, 54);

typedef struct VEV_SERIAL_SUMMARY {
    uint16_t slot;
    uint16_t line;
    uint16_t assignment;
    VEV_NSM_TRAFFIC traffic;
} VEV_SERIAL_SUMMARY;
VEV_ASSERT_SIZE(VEV_SERIAL_SUMMARY, 24);

/** The statistics of serial lines or X.25 circuits. Levels 1 and 2. */
VEV_STATUS WINAPI VevGetSerialIfStats(uint32_t* level, const VEV_NSM_SERVER* server,
                                      const VEV_SERIAL_SELECTOR* selector, void* buffer, uint16_t size,
                                      uint16_t* needed, uint32_t* cursor);

VEV_END_DECLARATIONS
