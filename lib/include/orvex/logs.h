/* The logs of services, as an administrator sees them: what is logged, and reports of it. */
#pragma once

#include "orvex/directory.h"

VEV_BEGIN_DECLARATIONS

/* The bits of a log mask. An event mask has the first three. */
#define VEV_LOG_ALARM 0x01
#define VEV_LOG_WARNING 0x02
#define VEV_LOG_AUDIT 0x04
#define VEV_LOG_INFO 0x08
#define VEV_LOG_DEBUG 0x10

/** The service that answered at the port has another name. */
#define VEV_LOG_OTHER_SERVICE VEV_STATUS_CODE(1)
#define VEV_LOG_NO_GENERATOR VEV_STATUS_CODE(5015)

/*
 * A `port` that is missing or the null port is looked up; the null port is replaced by what was found. Servers before
 * revision 60000 write the levels 1, 3, 7, 15 and 31 as 0xFE, 0xFF, 0xFFFF, 0xFFFFFF and 0xFFFFFFFF.
 */

/** Stores a log mask of either style and tells the running service. */
VEV_STATUS WINAPI VevSetSLogMask(VEV_DV_SESS* session, VEV_PORT* port, const char* service, uint32_t mask);
/** The stored log mask, in its server's style; 0xFFFF when the server does not tell. */
VEV_STATUS WINAPI VevGetSLogMask(VEV_DV_SESS* session, VEV_PORT* port, const char* service, uint32_t* mask);
/** Stores an event mask and tells the running service. */
VEV_STATUS WINAPI VevSetSEventMask(VEV_DV_SESS* session, VEV_PORT* port, const char* service, uint32_t mask);
/** The stored event mask; 3 when the server does not tell. */
VEV_STATUS WINAPI VevGetSEventMask(VEV_DV_SESS* session, VEV_PORT* port, const char* service, uint32_t* mask);

/* The same on the implicit session. */
VEV_STATUS WINAPI VevSetLogMask(VEV_PORT* port, const char* service, const uint32_t* mask);
VEV_STATUS WINAPI VevGetLogMask(VEV_PORT* port, const char* service, uint32_t* mask);
VEV_STATUS WINAPI VevSetEventMask(VEV_PORT* port, const char* service, const uint32_t* mask);
VEV_STATUS WINAPI VevGetEventMask(VEV_PORT* port, const char* service, uint32_t* mask);

/* Kinds of report. Every kind but the plain one includes the system's own log. */
#define VEV_REPORT_PLAIN 0
#define VEV_REPORT_NO_CLEAN_UP 2

/** Zero it before each new report. */
typedef struct VEV_LOG_REPORT {
    uint32_t kind;
    const char* const* names; /**< of the services to report on */
    uint16_t nameCount;
    VEV_TIME_T after; /**< 0 for no limit */
    VEV_TIME_T before;
    const uint32_t* values; /**< four, for VEV_REPORT_SEND_VALUES */
    char reportName[8];     /**< out: the report is logfiles\log<reportName>.rpt on the server's file volume */
    char handle[14];        /**< out */
} VEV_LOG_REPORT;
VEV_ASSERT_SIZE(VEV_LOG_REPORT, 44);

/* Operations */
#define VEV_REPORT_START 1
#define VEV_REPORT_POLL 2 /**< returns 0 when the report is finished, 1 to 100 until then, above that an error */
#define VEV_REPORT_CANCEL 4
#define VEV_REPORT_REMOVE 5
#define VEV_REPORT_SEND_VALUES 7

/** Drives the making of a report on the server at `port`. */
VEV_STATUS WINAPI VevGenerateLog(const VEV_PORT* port, uint16_t operation, VEV_LOG_REPORT* report);

VEV_END_DECLARATIONS
