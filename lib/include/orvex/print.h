/*
 * Printing (ORXPS32): sessions on a queue, and its jobs. A session is used by one thread at a time.
 * Fields called "opaque" are passed on as the service sends them.
 */
#pragma once

#include "orvex/status.h"

VEV_BEGIN_DECLARATIONS

#define VEV_PRINT_ACCESS_DENIED VEV_STATUS_CODE(501)
#define VEV_PRINT_BAD_SESSION VEV_STATUS_CODE(502) /**< also when its user has logged out since */
#define VEV_PRINT_NO_SUCH_JOB VEV_STATUS_CODE(505)
#define VEV_PRINT_NO_FILTER_FILE VEV_STATUS_CODE(513)
#define VEV_PRINT_BAD_ARGUMENT VEV_STATUS_CODE(554)

/** A session may be copied; ending it closes nothing on the server. */
typedef struct VEV_PRINT_SESS {
    const char* tag; /**< the library's mark while the session is valid */
    VEV_NONCE nonce;
    char queue[VEV_NAME_SIZE];
    VEV_PORT port;
    uint32_t serverRevision;
    int32_t zoneMinutes; /**< by how much the server's standard time is behind UTC */
} VEV_PRINT_SESS;
VEV_ASSERT_SIZE(VEV_PRINT_SESS, 106);

/** Binds the logged-in user to a queue. */
VEV_STATUS WINAPI VevStartPrintSession(const char* queue, VEV_PRINT_SESS* session);
/** Makes a session invalid. */
VEV_STATUS WINAPI VevEndPrintSession(VEV_PRINT_SESS* session);
/** The queue's full name, inside the session; null when that is not valid. */
const char* WINAPI VevGetPrintName(const VEV_PRINT_SESS* session);
/** The queue's port, likewise. */
const VEV_PORT* WINAPI VevGetPrintPort(const VEV_PRINT_SESS* session);

typedef struct VEV_PRINT_API_VERSION {
    uint32_t major;
    uint32_t minor;
    uint32_t build;
    VEV_TIME_T buildTime;
} VEV_PRINT_API_VERSION;
VEV_ASSERT_SIZE(VEV_PRINT_API_VERSION, 16);

/** The version of this interface; returns its build number. */
uint16_t WINAPI VevGetPrintApiVersion(VEV_PRINT_API_VERSION* version);
/** Does nothing: the library holds nothing between calls. */
void WINAPI VevPrintDone(void);

/** Numbers up to this name queued jobs. While a job is being spooled, it goes by its number plus this. */
#define VEV_PRINT_LAST_JOB 10000

/* VEV_PRINT_JOB_INFO.state */
#define VEV_PRINT_JOB_UNKNOWN 0
#define VEV_PRINT_JOB_WAITING 1
#define VEV_PRINT_JOB_DUE 2 /**< waiting, and its start time has passed */
#define VEV_PRINT_JOB_PRINTING 3
#define VEV_PRINT_JOB_SPOOLING 4
#define VEV_PRINT_JOB_NEEDS_PAPER 5
#define VEV_PRINT_JOB_DELETED 6
#define VEV_PRINT_JOB_FAILED 7

/** The service fills the fields up to `opaque`; the creator of a job those after it. */
typedef struct VEV_PRINT_JOB_INFO {
    uint32_t number;
    char owner[VEV_NAME_SIZE];
    VEV_TIME_T times[3]; /**< of the job's passage through the service; 0 where not reached */
    uint32_t size;
    uint32_t fileCount;
    uint32_t state;
    uint16_t held;
    uint16_t opaque;
    VEV_TIME_T startTime;   /**< 0 for at once */
    uint32_t deleteSeconds; /**< less than a day */
    char paperFormat[64];
    uint16_t copies;
    uint16_t banner;
    uint16_t statusMessages; /**< 0 or 1 */
    char bannerText[64];
    char userName[VEV_NAME_SIZE];
} VEV_PRINT_JOB_INFO;
VEV_ASSERT_SIZE(VEV_PRINT_JOB_INFO, 302);

/** A job that is being spooled. */
typedef struct VEV_PRINT_JOB {
    uint32_t reserved;
    VEV_PORT port;
    VEV_NONCE nonce;
    uint32_t number; /**< without VEV_PRINT_LAST_JOB added */
    uint32_t serverRevision;
} VEV_PRINT_JOB;
VEV_ASSERT_SIZE(VEV_PRINT_JOB, 42);

/**
 * Creates a job and reads `info` back; its banner text and user name lose their accents. `job` is filled as soon as
 * the job exists, so that after a later failure the caller can still cancel the spooling.
 */
VEV_STATUS WINAPI VevCreatePrintJob(const VEV_PRINT_SESS* session, VEV_PRINT_JOB_INFO* info, VEV_PRINT_JOB* job);
/** Appends data to a job. */
VEV_STATUS WINAPI VevSpoolData(VEV_PRINT_JOB* job, const void* data, uint32_t length);
/** Starts the job's next file. */
VEV_STATUS WINAPI VevSpoolEof(VEV_PRINT_JOB* job);
/** Puts the job into the queue. `number`, which may be null, receives its number there. */
VEV_STATUS WINAPI VevEndSpooling(VEV_PRINT_JOB* job, uint32_t* number);
/** Abandons the job. */
VEV_STATUS WINAPI VevCancelSpooling(const VEV_PRINT_JOB* job);

/** A queued job, or one that is being spooled. */
VEV_STATUS WINAPI VevGetPrintJobInfo(const VEV_PRINT_SESS* session, uint32_t job, VEV_PRINT_JOB_INFO* info);
/** Cancels a queued job, or one that is being spooled. The service may go on listing it as deleted. */
VEV_STATUS WINAPI VevCancelPrintJob(const VEV_PRINT_SESS* session, uint32_t job);
/** Cancels a job, and once more if it is still there. */
VEV_STATUS WINAPI VevDeletePrintJob(const VEV_PRINT_SESS* session, uint32_t job);

/** No page of jobs is longer than this. */
#define VEV_PRINT_JOB_PAGE 256

/** The next page of job numbers. `cursor` is 0 at first and again after the last page. */
VEV_STATUS WINAPI VevGetPrintJobList(const VEV_PRINT_SESS* session, uint32_t* cursor, uint32_t jobs[VEV_PRINT_JOB_PAGE],
                                     uint32_t* count);

/* These take queued jobs only. */

/** Keeps a job from printing. */
VEV_STATUS WINAPI VevHoldPrintJob(const VEV_PRINT_SESS* session, uint32_t job);
/** Lets a held job print. */
VEV_STATUS WINAPI VevReleasePrintJob(const VEV_PRINT_SESS* session, uint32_t job);
/** Moves a job to another queue. `newNumber` may be null. */
VEV_STATUS WINAPI VevMovePrintJob(const VEV_PRINT_SESS* session, uint32_t job, const VEV_PRINT_SESS* target,
                                  uint32_t* newNumber);
/** Prints a job again from its beginning. */
VEV_STATUS WINAPI VevRestartPrintJob(const VEV_PRINT_SESS* session, uint32_t job);
/** Puts a job last. */
VEV_STATUS WINAPI VevDeferPrintJob(const VEV_PRINT_SESS* session, uint32_t job);
/** Puts a job first. */
VEV_STATUS WINAPI VevExpeditePrintJob(const VEV_PRINT_SESS* session, uint32_t job);
/** Has a job print at a time less than a day ahead; a time that has passed means at once. */
VEV_STATUS WINAPI VevSetPrintJobStartTime(const VEV_PRINT_SESS* session, uint32_t job, VEV_TIME_T startTime);
/** The same, without testing that the session is valid. */
VEV_STATUS WINAPI VevSetPrintJobStartTimeAlt(const VEV_PRINT_SESS* session, uint32_t job, VEV_TIME_T startTime);
/** Changes a job's paper format to one whose name has at most 31 characters. */
VEV_STATUS WINAPI VevSetPrintJobFormat(const VEV_PRINT_SESS* session, uint32_t job, const char* paperFormat);

typedef struct VEV_PRINT_JOB_DEST_STATUS {
    char destination[64];
    char text[128];
    uint32_t opaque;
    char opaqueText[32];
} VEV_PRINT_JOB_DEST_STATUS;
VEV_ASSERT_SIZE(VEV_PRINT_JOB_DEST_STATUS, 228);

/** What the destination that prints a job says about it. */
VEV_STATUS WINAPI VevGetPrintJobDestStatus(const VEV_PRINT_SESS* session, uint32_t job,
                                           VEV_PRINT_JOB_DEST_STATUS* status);

VEV_END_DECLARATIONS
