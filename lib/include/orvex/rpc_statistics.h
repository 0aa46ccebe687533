/* A server's statistics of its procedures and a process's time-out values, here and at other services. */
#pragma once

#include "orvex/rpc.h"

VEV_BEGIN_DECLARATIONS

/** Reads the three time-outs, in seconds, of a service or, with a null port, of this process. */
VEV_STATUS WINAPI VevGetNetrpcTimeOutValues(const VEV_PORT* service, uint16_t* first, uint16_t* second,
                                            uint16_t* third);
/** Sets them. VEV_BAD_ARGUMENT when the first or the third is 0, or one is above 13107. */
VEV_STATUS WINAPI VevSetNetrpcTimeOutValues(const VEV_PORT* service, uint16_t first, uint16_t second, uint16_t third);

typedef struct VEV_PROC_COUNTERS {
    uint32_t calls;
    uint32_t inProgress;
    uint32_t slowCalls;
    uint32_t totalSeconds;
    uint32_t longestSeconds;
} VEV_PROC_COUNTERS;

typedef struct VEV_PROC_INFO {
    uint16_t procedure;
    const char* name; /**< null when the procedure is not registered */
    VEV_PROC_COUNTERS counters;
    struct VEV_PROC_INFO* next; /**< the next procedure with the same low byte */
} VEV_PROC_INFO;
VEV_ASSERT_SIZE(VEV_PROC_INFO, 30);

typedef struct VEV_PROC_NAME {
    uint16_t procedure;
    const char* name;
} VEV_PROC_NAME;
VEV_ASSERT_SIZE(VEV_PROC_NAME, 6);

/** The first call registers the procedures; later ones only reset the counters. */
void WINAPI VevInitNetrpcStats(uint16_t count, const VEV_PROC_NAME* procedures);
/** Every procedure below 256 has an entry, a higher one only when registered. */
VEV_PROC_INFO* WINAPI VevFindProcInfoEntry(uint16_t procedure);
/** Counts the start of a call and stores its time if statistics are enabled, which the result, 1, then says. */
uint16_t WINAPI VevStartNetrpcStatsRecord(uint16_t procedure, uint32_t first, uint32_t second, VEV_TIME_T* start);
/** Counts the end of a call whose start was counted. */
void WINAPI VevEndNetrpcStatsRecord(uint16_t procedure, uint32_t first, uint32_t second, VEV_TIME_T start);

/* The control procedure that every server answers */
#define VEV_RPC_CONTROL_INTERFACE 9006
#define VEV_RPC_CONTROL_PROCEDURE 247

/* VEV_RPC_CONTROL.type, with the member that each uses */
#define VEV_CONTROL_LIST 1         /**< list */
#define VEV_CONTROL_GET_SETTINGS 2 /**< settings */
#define VEV_CONTROL_STATISTICS 3   /**< settings */
#define VEV_CONTROL_LIST_RECORDS 4 /**< word: the number of records, which this library answers with 0 */
#define VEV_CONTROL_GET_VALUE 5    /**< word */
#define VEV_CONTROL_SET_VALUE 6    /**< word */
#define VEV_CONTROL_GET_TIMEOUTS 7 /**< ticks */
#define VEV_CONTROL_SET_TIMEOUTS 8 /**< ticks */

/* The operations of VEV_CONTROL_STATISTICS */
#define VEV_STATISTICS_CONFIGURE 0
#define VEV_STATISTICS_CALL_HOOK 1
#define VEV_STATISTICS_RESET 2

/** Request and reply alike. */
typedef struct VEV_RPC_CONTROL {
    uint16_t type;
    VEV_UNNAMED union {
        struct {
            uint16_t index; /**< the procedure to start at; in the reply, the one to go on at */
            uint16_t count;
            struct {
                uint16_t procedure;
                char name[50];
                VEV_PROC_COUNTERS counters;
            } entries[32];
        } list;
        struct {
            uint16_t operation;
            uint16_t enabled;
            uint32_t slowSeconds;
            uint16_t highestProcedure;
        } settings;
        uint16_t word;
        uint16_t ticks[3];
    };
} VEV_RPC_CONTROL;

/** The server's side of the control procedure. Always 0. */
VEV_STATUS WINAPI s_NetrpcStats(uint32_t unused, const VEV_RPC_CONTROL* request, VEV_RPC_CONTROL* reply);

VEV_END_DECLARATIONS
