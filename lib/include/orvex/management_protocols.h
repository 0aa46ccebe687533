/*
 * The tables and counters of a server's protocol stacks. management.h explains the arguments.
 *
 * The meaning of a table's columns is the server's, and VEV_PSTK_COLUMNS asks it for their names. Entries therefore
 * call most fields by a letter, in the order in which they lie, and the types of the lesser tables by their number.
 */
#pragma once

#include "orvex/management.h"

VEV_BEGIN_DECLARATIONS

/* Protocol families */
#define VEV_PSTK_FAMILY_ORVEX 1
#define VEV_PSTK_FAMILY_TCPIP 2
#define VEV_PSTK_FAMILY_ROUTED 3

/* Types of VevGetPstkInfo, and their answers. Level 1 has only the neighbours and the two kinds of route. */
#define VEV_PSTK_FAMILIES 3         /**< a list of VEV_PSTK_FAMILY */
#define VEV_PSTK_COLUMNS 4          /**< VEV_NSM_NAMES of VEV_NSM_COLUMN, for the selector's table */
#define VEV_PSTK_ROWS 5             /**< VEV_NSM_ROWS, for the selector's table */
#define VEV_PSTK_NEIGHBORS 6        /**< a list of VEV_PSTK_NEIGHBOR */
#define VEV_PSTK_ROUTES 7           /**< a list of VEV_PSTK_ROUTE or VEV_PSTK_ROUTE_1 */
#define VEV_PSTK_IP_ROUTES 8        /**< a list of VEV_PSTK_IP_ROUTE, at level 3 of VEV_PSTK_IP_ROUTE_3 */
#define VEV_PSTK_TABLE_9 9          /**< a list of VEV_PSTK_ENTRY_9 */
#define VEV_PSTK_ROUTING_OPTIONS 13 /**< VEV_PSTK_OPTIONS; VEV_PSTK_FAMILY_ROUTED only */
#define VEV_PSTK_ROUTE_GROUPS 14    /**< a list of VEV_PSTK_ROUTE_GROUP */
#define VEV_PSTK_TABLE_15 15        /**< a list of VEV_PSTK_ENTRY_15, at level 3 of VEV_PSTK_ENTRY_15_3 */
#define VEV_PSTK_TABLE_16 16        /**< a list of VEV_PSTK_ENTRY_16, at level 3 of VEV_PSTK_ENTRY_16_3 */
#define VEV_PSTK_TABLE_17 17        /**< a list of VEV_PSTK_ENTRY_17, and so on */
#define VEV_PSTK_TABLE_18 18
#define VEV_PSTK_TABLE_19 19
#define VEV_PSTK_TABLE_20 20
#define VEV_PSTK_TABLE_21 21
#define VEV_PSTK_TABLE_22 22

typedef struct VEV_PSTK_SELECTOR {
    uint16_t type;
    uint16_t family;       /**< for the families, columns, rows and options, and for routes at level 1 */
    uint32_t instance;     /**< in and out: which of several tables of a kind; 0 lets the server choose */
    uint16_t currentAgent; /**< 1; or 0 for the older protocol agent, which has types 9 and 14 */
    uint16_t group;        /**< for the columns and rows */
    uint16_t table;        /**< likewise; for the options, which of the three to read (from 1), or 0 for all */
} VEV_PSTK_SELECTOR;
VEV_ASSERT_SIZE(VEV_PSTK_SELECTOR, 14);

typedef struct VEV_PSTK_FAMILY {
    uint16_t id;
    char name[16];
    uint16_t opaque;
    char text[32];
} VEV_PSTK_FAMILY;
VEV_ASSERT_SIZE(VEV_PSTK_FAMILY, 52);

typedef struct VEV_NSM_COLUMN {
    char* name;
    uint16_t type;
    uint16_t length;
} VEV_NSM_COLUMN;
VEV_ASSERT_SIZE(VEV_NSM_COLUMN, 8);

/** Rows of typed values, column by column. A text takes its length, rounded up to be even, plus 2. */
typedef struct VEV_NSM_ROWS {
    uint16_t count;
    uint16_t length;
    void* data;
} VEV_NSM_ROWS;
VEV_ASSERT_SIZE(VEV_NSM_ROWS, 8);

typedef struct VEV_PSTK_NEIGHBOR {
    uint32_t serverNetwork;
    uint8_t address[6];
    uint8_t stationAddress[6];
    uint32_t a;
    uint16_t b;
    uint8_t c;
    int16_t interfaceType;
    int16_t slot;
    int16_t line;
    int16_t d;
} VEV_PSTK_NEIGHBOR;
VEV_ASSERT_SIZE(VEV_PSTK_NEIGHBOR, 31);

typedef struct VEV_PSTK_ROUTE {
    uint32_t a;
    uint16_t b, c, d;
    uint32_t e;
} VEV_PSTK_ROUTE;
VEV_ASSERT_SIZE(VEV_PSTK_ROUTE, 14);

/** A route of VEV_PSTK_FAMILY_ORVEX at level 1. Those of other families are VEV_PSTK_IP_ROUTE. */
typedef struct VEV_PSTK_ROUTE_1 {
    uint32_t a, b, c;
    uint16_t d;
} VEV_PSTK_ROUTE_1;
VEV_ASSERT_SIZE(VEV_PSTK_ROUTE_1, 14);

typedef struct VEV_PSTK_IP_ROUTE {
    uint32_t a, b;
    uint16_t c, d, e;
    uint32_t f;
} VEV_PSTK_IP_ROUTE;
VEV_ASSERT_SIZE(VEV_PSTK_IP_ROUTE, 18);

typedef struct VEV_PSTK_IP_ROUTE_3 {
    uint32_t a, b, c, d;
    uint16_t e, f;
    uint32_t g[5];
    uint16_t h, i, j, k;
} VEV_PSTK_IP_ROUTE_3;
VEV_ASSERT_SIZE(VEV_PSTK_IP_ROUTE_3, 48);

/** The `origin` of an entry that came from the current agent. */
#define VEV_PSTK_NO_ORIGIN 0xFFFFFFFFu

typedef struct VEV_PSTK_ENTRY_9 {
    uint32_t origin;
    uint32_t instance;
    uint16_t a[9];
    uint32_t b;
} VEV_PSTK_ENTRY_9;
VEV_ASSERT_SIZE(VEV_PSTK_ENTRY_9, 30);

typedef struct VEV_PSTK_OPTIONS {
    uint16_t first;  /**< 0 or 1 */
    uint16_t second; /**< 1 or 2 */
    uint16_t third;  /**< 1 or 2 */
} VEV_PSTK_OPTIONS;
VEV_ASSERT_SIZE(VEV_PSTK_OPTIONS, 6);

typedef struct VEV_PSTK_ROUTE_ENTRY {
    uint16_t key;
    uint16_t length;
    uint8_t bytes[36];
} VEV_PSTK_ROUTE_ENTRY;
VEV_ASSERT_SIZE(VEV_PSTK_ROUTE_ENTRY, 40);

typedef struct VEV_PSTK_ROUTE_GROUP {
    uint32_t origin;
    uint32_t instance;
    uint16_t key;
    uint16_t a, b, c, d, e, f;
    uint8_t olderAgentData[32];
    uint16_t routeCount;
    VEV_PSTK_ROUTE_ENTRY* routes;
} VEV_PSTK_ROUTE_GROUP;
VEV_ASSERT_SIZE(VEV_PSTK_ROUTE_GROUP, 60);

typedef struct VEV_PSTK_ENTRY_15 {
    uint16_t a, b;
    uint32_t c;
    uint16_t d;
    uint32_t e;
    uint16_t f;
} VEV_PSTK_ENTRY_15;
VEV_ASSERT_SIZE(VEV_PSTK_ENTRY_15, 16);

typedef struct VEV_PSTK_ENTRY_15_3 {
    uint32_t a, b, c;
    uint16_t d, e, f, g, h, i, j;
} VEV_PSTK_ENTRY_15_3;
VEV_ASSERT_SIZE(VEV_PSTK_ENTRY_15_3, 26);

typedef struct VEV_PSTK_ENTRY_16 {
    uint16_t a, b, c;
    uint32_t d, e, f;
} VEV_PSTK_ENTRY_16;
VEV_ASSERT_SIZE(VEV_PSTK_ENTRY_16, 18);

typedef struct VEV_PSTK_ENTRY_16_3 {
    uint32_t a, b, c, d, e, f;
    uint16_t g, h, i, j, k, l;
} VEV_PSTK_ENTRY_16_3;
VEV_ASSERT_SIZE(VEV_PSTK_ENTRY_16_3, 36);

typedef struct VEV_PSTK_ENTRY_17 {
    uint32_t a;
    uint16_t length;
    char text[256];
} VEV_PSTK_ENTRY_17;
VEV_ASSERT_SIZE(VEV_PSTK_ENTRY_17, 262);

typedef struct VEV_PSTK_ENTRY_18 {
    uint16_t a[4];
    uint32_t b;
    uint16_t c[5];
} VEV_PSTK_ENTRY_18;
VEV_ASSERT_SIZE(VEV_PSTK_ENTRY_18, 22);

typedef struct VEV_PSTK_ENTRY_19 {
    uint16_t a[4];
    uint16_t length;
    char text[99];
} VEV_PSTK_ENTRY_19;
VEV_ASSERT_SIZE(VEV_PSTK_ENTRY_19, 109);

typedef struct VEV_PSTK_ENTRY_20 {
    uint32_t a;
    uint16_t b;
    uint32_t c;
    uint16_t d;
    uint16_t length;
    char text[37];
    uint16_t count;
    uint16_t words[255];
} VEV_PSTK_ENTRY_20;
VEV_ASSERT_SIZE(VEV_PSTK_ENTRY_20, 563);

typedef struct VEV_PSTK_ENTRY_21 {
    uint32_t a;
    uint16_t b;
} VEV_PSTK_ENTRY_21;
VEV_ASSERT_SIZE(VEV_PSTK_ENTRY_21, 6);

typedef struct VEV_PSTK_ENTRY_22 {
    uint32_t a, b;
    uint16_t c[9];
} VEV_PSTK_ENTRY_22;
VEV_ASSERT_SIZE(VEV_PSTK_ENTRY_22, 26);

/** A table of a protocol stack. Levels 1 to 3; an agent without the longer records turns 3 into 2. */
VEV_STATUS WINAPI VevGetPstkInfo(uint32_t* level, const VEV_NSM_SERVER* server, VEV_PSTK_SELECTOR* selector,
                                 void* buffer, uint16_t size, uint16_t* needed, uint32_t* cursor);

#define VEV_IF_TABLE_TEXT_SIZE 80

/** A table by its name. `kind` is VEV_PSTK_COLUMNS or VEV_PSTK_ROWS; `text` receives the server's remark. Level 2. */
VEV_STATUS WINAPI VevGetIfTableInfo(uint32_t* level, const VEV_NSM_SERVER* server, const uint16_t* kind,
                                    const uint16_t* group, const uint16_t* table, const char* tableName, void* buffer,
                                    uint16_t size, uint16_t* needed, uint32_t* cursor,
                                    char text[VEV_IF_TABLE_TEXT_SIZE]);

/* Kinds of VevGetPstkStats, and their answers. Level 1 has the first two. */
#define VEV_PSTK_STATS_PROTOCOLS 1 /**< VEV_PSTK_PROTOCOLS */
#define VEV_PSTK_STATS_COUNTERS 2  /**< a list of uint32_t */
#define VEV_PSTK_STATS_NAMES 3     /**< VEV_NSM_NAMES */
#define VEV_PSTK_STATS_VALUES 4    /**< a list of VEV_NSM_VALUE */

typedef struct VEV_PSTK_STATS_SELECTOR {
    uint16_t kind;
    uint16_t family;
    uint16_t protocol;
} VEV_PSTK_STATS_SELECTOR;
VEV_ASSERT_SIZE(VEV_PSTK_STATS_SELECTOR, 6);

typedef struct VEV_PSTK_PROTOCOL {
    uint16_t id;
    char name[16];
    uint16_t layer;
    VEV_NSM_TRAFFIC traffic;
} VEV_PSTK_PROTOCOL;
VEV_ASSERT_SIZE(VEV_PSTK_PROTOCOL, 38);

typedef struct VEV_PSTK_PROTOCOLS {
    uint16_t count;
    char family[16];
    VEV_PSTK_PROTOCOL* protocols;
} VEV_PSTK_PROTOCOLS;
VEV_ASSERT_SIZE(VEV_PSTK_PROTOCOLS, 22);

/** The protocols of a family, or the counters of one. Levels 1 to 3; the level that the agent speaks comes back. */
VEV_STATUS WINAPI VevGetPstkStats(uint32_t* level, const VEV_NSM_SERVER* server,
                                  const VEV_PSTK_STATS_SELECTOR* selector, void* buffer, uint16_t size,
                                  uint16_t* needed, uint32_t* cursor);

VEV_END_DECLARATIONS
