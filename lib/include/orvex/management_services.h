/* The statistics of services, and the attributes that they offer for management. See management.h. */
#pragma once

#include "orvex/management.h"

VEV_BEGIN_DECLARATIONS

/* Kinds of VevGetSvcStats, and their answers. Level 1 has only the first. */
#define VEV_SVC_STATS_ALL 1        /**< a list of VEV_SVC_STATS or VEV_SVC_STATS_1 */
#define VEV_SVC_STATS_STATUS 2     /**< a VEV_SVC_STATUS without its last field */
#define VEV_SVC_STATS_USERS 3      /**< a list of char[VEV_NAME_SIZE], page by page */
#define VEV_SVC_STATS_ATTRIBUTES 4 /**< a list of VEV_SVC_ATTR_DESC */
#define VEV_SVC_STATS_VALUES 5     /**< a list of VEV_SVC_ATTR_VALUE */

typedef struct VEV_SVC_SELECTOR {
    uint16_t kind;
    char service[VEV_NAME_SIZE]; /**< at level 1, a name narrows the first kind to that service */
    uint16_t idCount;
    const uint32_t* ids; /**< the attributes whose values are wanted */
} VEV_SVC_SELECTOR;
VEV_ASSERT_SIZE(VEV_SVC_SELECTOR, 72);

typedef struct VEV_SVC_STATS {
    char name[VEV_NAME_SIZE];
    uint32_t messagesIn;
    uint32_t messagesOut;
    uint32_t localMessagesIn;
    uint32_t localMessagesOut;
    uint32_t cpuSeconds;
    uint32_t pages; /**< of 4 KB */
    uint32_t sockets;
    uint32_t connections;
    VEV_TIME_T startTime;
} VEV_SVC_STATS;
VEV_ASSERT_SIZE(VEV_SVC_STATS, 100);

typedef struct VEV_SVC_STATS_1 {
    char name[VEV_NAME_SIZE];
    uint32_t counters[4];
} VEV_SVC_STATS_1;
VEV_ASSERT_SIZE(VEV_SVC_STATS_1, 80);

typedef struct VEV_SVC_ATTR_DESC {
    uint32_t id;
    char name[32];
    uint16_t type;
    uint16_t length;
} VEV_SVC_ATTR_DESC;
VEV_ASSERT_SIZE(VEV_SVC_ATTR_DESC, 40);

/** A value that does not fit is refused, in either direction, with VEV_BAD_MESSAGE. */
typedef struct VEV_SVC_ATTR_VALUE {
    uint32_t id;
    uint16_t type;
    uint16_t length;
    uint8_t value[16];
} VEV_SVC_ATTR_VALUE;
VEV_ASSERT_SIZE(VEV_SVC_ATTR_VALUE, 24);

/** Levels 1 and 2. Only the first kind uses `server`; without one it asks the server of the selector's service. */
VEV_STATUS WINAPI VevGetSvcStats(uint32_t* level, const VEV_NSM_SERVER* server, const VEV_SVC_SELECTOR* selector,
                                 void* buffer, uint16_t size, uint16_t* needed, uint32_t* cursor);

#define VEV_SVC_MAX_ATTRIBUTES 64

/**
 * Sets a list of VEV_SVC_ATTR_VALUE. Level 1; the selector's kind is VEV_SVC_STATS_VALUES. The types that can be set
 * are 1 to 3, 8 to 10, 13, 18 to 21, 25, 26, 30 and 31; any other gives VEV_BAD_MESSAGE, and nothing is set.
 */
VEV_STATUS WINAPI VevSetSvcAttr(const uint32_t* level, const void* reserved, const VEV_SVC_SELECTOR* selector,
                                const VEV_NSM_LIST* attributes, uint32_t reserved2);

VEV_END_DECLARATIONS
