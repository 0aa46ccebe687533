/* Sampled history tables and events, from services that are reached by their directory names. See management.h. */
#pragma once

#include "orvex/management.h"

VEV_BEGIN_DECLARATIONS

#define VEV_EVENTS_BUFFER_TOO_SMALL VEV_STATUS_CODE(7740)
#define VEV_EVENTS_UNKNOWN_TYPE VEV_STATUS_CODE(7742)
#define VEV_HCS_BUFFER_FULL VEV_STATUS_CODE(7801)
#define VEV_HCS_UNKNOWN_TYPE VEV_STATUS_CODE(7802)
#define VEV_HCS_BAD_TABLE_NAME VEV_STATUS_CODE(7803)
#define VEV_HCS_BAD_LEVEL VEV_STATUS_CODE(7804)

/** The level of every call in this header. */
#define VEV_HCS_LEVEL 1
/** The smallest buffer that samples or events are read into. */
#define VEV_HCS_MIN_BUFFER 8192

#define VEV_HCS_NAME_SIZE 16
#define VEV_HCS_MAX_TABLES 16

typedef struct VEV_HCS_TABLE_LIST {
    uint16_t count;
    char names[VEV_HCS_MAX_TABLES][VEV_HCS_NAME_SIZE];
} VEV_HCS_TABLE_LIST;
VEV_ASSERT_SIZE(VEV_HCS_TABLE_LIST, 258);

/** The names of a history service's tables. `level` receives the one that the service speaks. */
VEV_STATUS WINAPI VevRetrieveTableList(uint32_t* level, const char* service, VEV_HCS_TABLE_LIST* tables);

typedef struct VEV_HCS_TABLE_INFO {
    char name[VEV_HCS_NAME_SIZE];
    uint32_t opaque[4];
    char opaqueText[64];
    uint16_t opaque2;
    char opaqueText2[128];
    char opaqueText3[64];
    uint16_t opaque3;
    char opaqueTexts[10][256];
    uint16_t opaque4;
    char opaqueTexts2[3][256];
} VEV_HCS_TABLE_INFO;
VEV_ASSERT_SIZE(VEV_HCS_TABLE_INFO, 3622);

/** The description of a table. */
VEV_STATUS WINAPI VevGetHCSTableInfo(const char* service, const uint32_t* level, const char* table,
                                     VEV_HCS_TABLE_INFO* info);

typedef struct VEV_HCS_SELECTOR {
    char table[VEV_HCS_NAME_SIZE];
    uint32_t first;
    uint32_t second;
} VEV_HCS_SELECTOR;
VEV_ASSERT_SIZE(VEV_HCS_SELECTOR, 24);

#define VEV_HCS_POSITION_TEXT_SIZE 17

/** Where reading goes on; 0 and an empty text at first. */
typedef struct VEV_HCS_POSITION {
    uint32_t position;
    char* text; /**< the caller's, of VEV_HCS_POSITION_TEXT_SIZE bytes */
} VEV_HCS_POSITION;
VEV_ASSERT_SIZE(VEV_HCS_POSITION, 8);

/* Types of sample: a uint32_t; a uint32_t count and that many bytes or uint32_t; nothing. */
#define VEV_HCS_INTEGER 2
#define VEV_HCS_COUNTER 65
#define VEV_HCS_GAUGE 66
#define VEV_HCS_TICKS 67
#define VEV_HCS_BYTES 4
#define VEV_HCS_ADDRESS 64
#define VEV_HCS_OPAQUE 68
#define VEV_HCS_IDENTIFIER 6
#define VEV_HCS_NOTHING 5

typedef struct VEV_HCS_SAMPLE {
    struct VEV_HCS_SAMPLE* next;
    char* name;
    uint32_t timeOrIndex;
    uint16_t type;
    uint16_t length;
    void* value;
} VEV_HCS_SAMPLE;
VEV_ASSERT_SIZE(VEV_HCS_SAMPLE, 20);

typedef struct VEV_HCS_HISTORY {
    char table[VEV_HCS_NAME_SIZE];
    uint16_t count;
    VEV_HCS_SAMPLE* first;
} VEV_HCS_HISTORY;
VEV_ASSERT_SIZE(VEV_HCS_HISTORY, 22);

/** The next samples of a table, as a VEV_HCS_HISTORY. The position moves only when the call succeeds. */
VEV_STATUS WINAPI VevRetrieveHistory(const uint32_t* level, const char* service, const VEV_HCS_SELECTOR* selector,
                                     void* buffer, uint16_t size, uint16_t* needed, VEV_HCS_POSITION* position);

/* Kinds of an event's value */
#define VEV_EVENT_NUMBER 2 /**< of 2 or 4 bytes */
#define VEV_EVENT_TEXT 4   /**< its length includes the terminator */

typedef struct VEV_EVENT_VALUE {
    struct VEV_EVENT_VALUE* next;
    uint16_t kind;
    uint16_t length;
    void* data;
} VEV_EVENT_VALUE;
VEV_ASSERT_SIZE(VEV_EVENT_VALUE, 12);

typedef struct VEV_EVENT {
    struct VEV_EVENT* next;
    char source[16]; /**< cut when it is longer */
    uint16_t opaque;
    char* text;
    uint16_t opaque2;
    char shortName[10];
    uint32_t opaque3;
    uint16_t valueCount;
    VEV_EVENT_VALUE* values;
} VEV_EVENT;
VEV_ASSERT_SIZE(VEV_EVENT, 48);

typedef struct VEV_EVENT_LIST {
    uint16_t count;
    VEV_EVENT* first;
} VEV_EVENT_LIST;
VEV_ASSERT_SIZE(VEV_EVENT_LIST, 6);

typedef struct VEV_EVENT_FILTER {
    char service[VEV_NAME_SIZE];
    uint16_t opaque[2];
    char shortName[10];
    char secondName[VEV_NAME_SIZE];
    uint32_t opaque2[2];
} VEV_EVENT_FILTER;
VEV_ASSERT_SIZE(VEV_EVENT_FILTER, 150);

/* Formats of an event's values */
#define VEV_EVENT_TYPED_VALUES 1
#define VEV_EVENT_ONE_TEXT 2

typedef struct VEV_EVENT_REQUEST {
    const uint32_t* level;
    const char* service;
    uint32_t valueFormat;
    void* buffer; /**< receives a VEV_EVENT_LIST */
    uint16_t size;
    uint16_t* needed;         /**< the bytes used; with VEV_EVENTS_BUFFER_TOO_SMALL, a size to try next */
    uint32_t* firstPosition;  /**< in and out */
    uint32_t* secondPosition; /**< in and out */
    const VEV_EVENT_FILTER* filter;
} VEV_EVENT_REQUEST;
VEV_ASSERT_SIZE(VEV_EVENT_REQUEST, 34);

/** The next events that pass a filter. The positions move only when the call succeeds. */
VEV_STATUS WINAPI VevRetrieveEvents(const VEV_EVENT_REQUEST* request);

VEV_END_DECLARATIONS
