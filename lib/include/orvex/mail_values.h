/*
 * The fields of a message's header and their values.
 *
 * A field code such as "+8S0001" is an access class, a value type, "S" (single) or "M" (multiple) and the field's id
 * in hexadecimal. Class "+" can be set in any envelope, "-" in a verbatim import, and "$", "#" and "*" never.
 */
#pragma once

#include "orvex/mail_sessions.h"

VEV_BEGIN_DECLARATIONS

/* Value types, with the member of VEV_MAIL_VALUE that holds the value or what `data` points to */
#define VEV_MAIL_TYPE_BODY_PART '!'  /**< VEV_MAIL_BODY_PART */
#define VEV_MAIL_TYPE_CHARACTER '0'  /**< character */
#define VEV_MAIL_TYPE_BYTE '1'       /**< character */
#define VEV_MAIL_TYPE_INT16 '2'      /**< int16 */
#define VEV_MAIL_TYPE_UINT16 '3'     /**< uint16 */
#define VEV_MAIL_TYPE_INT32 '4'      /**< int32 */
#define VEV_MAIL_TYPE_UINT32 '5'     /**< uint32 */
#define VEV_MAIL_TYPE_NAME '6'       /**< a text; the length counts its terminator */
#define VEV_MAIL_TYPE_BYTES '7'      /**< bytes */
#define VEV_MAIL_TYPE_TEXT '8'       /**< a text; the length counts its terminator */
#define VEV_MAIL_TYPE_TAGGED '9'     /**< a VEV_MAIL_VALUE of bytes; `length` holds their 32-bit tag */
#define VEV_MAIL_TYPE_RECIPIENT '='  /**< VEV_MAIL_RECIPIENT */
#define VEV_MAIL_TYPE_TIME_STAMP 'B' /**< VEV_MAIL_TIME_STAMP */
#define VEV_MAIL_TYPE_UINT64 'C'     /**< uint64_t, as also for the types 'E', 'G', 'I' and 'J' */
#define VEV_MAIL_TYPE_NONE 'D'       /**< nothing */
#define VEV_MAIL_TYPE_DOUBLE 'F'     /**< double */
#define VEV_MAIL_TYPE_FLOAT 'H'      /**< real */
/**
 * Added to a type: `length` counts the elements at `data`. Those of texts and bytes are VEV_MAIL_VALUE records.
 * There are no lists of characters, body parts or recipients.
 */
#define VEV_MAIL_TYPE_LIST 128

/** When a value is read, `length` is the room at `data` on entry and the length delivered on return. */
typedef struct VEV_MAIL_VALUE {
    uint32_t length;
    union {
        void* data;
        char character;
        int16_t int16;
        uint16_t uint16;
        int32_t int32;
        uint32_t uint32;
        float real;
    } as;
} VEV_MAIL_VALUE;
VEV_ASSERT_SIZE(VEV_MAIL_VALUE, 8);

#define VEV_MAIL_UNKNOWN_ZONE (-4096)

typedef struct VEV_MAIL_TIME_STAMP {
    uint32_t time;      /**< seconds since 1970 */
    int16_t zoneOffset; /**< minutes, or VEV_MAIL_UNKNOWN_ZONE */
    char zoneName[VEV_MAIL_ZONE_NAME_SIZE];
} VEV_MAIL_TIME_STAMP;
VEV_ASSERT_SIZE(VEV_MAIL_TIME_STAMP, 10);

/** Describes a part of a message. The values and attributes are the service's. */
typedef struct VEV_MAIL_BODY_PART {
    uint8_t inUse;
    uint8_t number;
    uint16_t first;
    uint16_t second;
    char name[128];
    uint8_t attributes[10];
} VEV_MAIL_BODY_PART;
VEV_ASSERT_SIZE(VEV_MAIL_BODY_PART, 144);

#define VEV_MAIL_RECIPIENT_SIZE 513

typedef struct VEV_MAIL_RECIPIENT {
    uint32_t first;
    uint32_t second;
    char name[VEV_MAIL_RECIPIENT_SIZE];
} VEV_MAIL_RECIPIENT;
VEV_ASSERT_SIZE(VEV_MAIL_RECIPIENT, 521);

/** The id in a field code; -1 and VEV_MAIL_UNKNOWN_FIELD when it has none. */
VEV_STATUS WINAPI VevGetMailFieldId(const char* code, int32_t* id);

VEV_END_DECLARATIONS
