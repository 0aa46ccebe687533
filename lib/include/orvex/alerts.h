/* A server's alert service. management.h explains the arguments; the level of these calls is VEV_ALERT_LEVEL. */
#pragma once

#include "orvex/management.h"

VEV_BEGIN_DECLARATIONS

#define VEV_ALERT_NO_MESSAGE_FILE VEV_STATUS_CODE(1)
#define VEV_ALERT_BAD_LENGTH VEV_STATUS_CODE(5917)
#define VEV_ALERT_NO_TEXT VEV_STATUS_CODE(5918)
#define VEV_ALERT_BAD_RECEIVER VEV_STATUS_CODE(5919)

#define VEV_ALERT_LEVEL 1

typedef struct VEV_ALERT_KEY {
    char name[64];
    uint32_t first;
    uint32_t second; /**< also holds the number and the types of the alert's parameters */
} VEV_ALERT_KEY;
VEV_ASSERT_SIZE(VEV_ALERT_KEY, 72);

/* Kinds of receiver. What tells the two kinds of name apart is the service's matter. */
#define VEV_ALERT_TO_PORT 1
#define VEV_ALERT_TO_NAME 2
#define VEV_ALERT_TO_OTHER_NAME 3

typedef struct VEV_ALERT_RECEIVER {
    VEV_ALERT_KEY key;
    uint16_t kind;
    char text[64]; /**< only read, never sent */
    char name[VEV_NAME_SIZE];
    VEV_PORT port;
} VEV_ALERT_RECEIVER;
VEV_ASSERT_SIZE(VEV_ALERT_RECEIVER, 218);

/** Has the server send an alert to a receiver. */
VEV_STATUS WINAPI VevRegisterAlertReceive(const uint32_t* level, const VEV_NSM_SERVER* server,
                                          const VEV_ALERT_RECEIVER* receiver);
/** Ends a registration. */
VEV_STATUS WINAPI VevCancelAlertReceive(const uint32_t* level, const VEV_NSM_SERVER* server,
                                        const VEV_ALERT_RECEIVER* receiver);
/** An alert's receivers, as a list of VEV_ALERT_RECEIVER. */
VEV_STATUS WINAPI VevGetAlertReg(const uint32_t* level, const VEV_NSM_SERVER* server, const VEV_ALERT_KEY* key,
                                 void* buffer, uint16_t size, uint16_t* needed, uint32_t* cursor);
/**
 * The next whole records of a log, each a uint16_t length and that many bytes; `needed` receives their size in all.
 * The log has ended when that is 0, or when `position`, which starts at 0, is 0 again.
 */
VEV_STATUS WINAPI VevGetAlertLog(const uint32_t* level, const VEV_NSM_SERVER* server, void* buffer, uint16_t size,
                                 uint16_t* needed, uint32_t* position, uint8_t log);

/* Types of parameter */
#define VEV_ALERT_BYTES 0
#define VEV_ALERT_U16 1
#define VEV_ALERT_U32 2
#define VEV_ALERT_TEXT 3 /**< a uint32_t length, then the characters without a terminator */

#define VEV_ALERT_MAX_PARAMETERS 7

typedef struct VEV_ALERT_PARAMETER {
    uint16_t type;
    void* value;
} VEV_ALERT_PARAMETER;

typedef struct VEV_DECODED_ALERT {
    VEV_ALERT_KEY key;
    uint32_t opaque;
    uint16_t textLength;
    char text[512];
    uint32_t parameterCount;
    VEV_ALERT_PARAMETER parameters[VEV_ALERT_MAX_PARAMETERS];
} VEV_DECODED_ALERT;
VEV_ASSERT_SIZE(VEV_DECODED_ALERT, 636);

/**
 * Unpacks an alert, as it reached a receiver, into a VEV_DECODED_ALERT followed by the parameters' values. With
 * `formatText` it also fetches the alert's message from the server and fills in the parameters.
 */
VEV_STATUS WINAPI VevDecodeAlert(const uint32_t* level, const VEV_NSM_SERVER* server, const void* alert,
                                 uint16_t alertLength, void* buffer, uint16_t size, uint16_t* needed,
                                 uint16_t formatText);

VEV_END_DECLARATIONS
