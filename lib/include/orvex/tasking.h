/* For server programs: tasks, and a daemon that hands remote calls to them. */
#pragma once

#include "orvex/rpc.h"

VEV_BEGIN_DECLARATIONS

/* A fatal error prints "Fatal tasker error" and ends the process with one of the first five as its exit code. */
#define VEV_TASKER_NOT_SET_UP VEV_STATUS_CODE(121)
#define VEV_TASKER_BAD_FLAGS VEV_STATUS_CODE(122)
#define VEV_TASKER_NO_MEMORY VEV_STATUS_CODE(123)
#define VEV_TASKER_UNSUPPORTED VEV_STATUS_CODE(124)
#define VEV_TASKER_BAD_FAMILY VEV_STATUS_CODE(164)
#define VEV_TASKER_TOO_MANY_EVENTS VEV_STATUS_CODE(125)

/** The mode in which one task runs at a time, until it blocks in a function of this library. In any other they run
 * freely. */
#define VEV_TASKING_COOPERATIVE 1

/* Flags of VevCreateTask */
#define VEV_TASK_YIELD 0x4000  /**< let the new task run at once */
#define VEV_TASK_DAEMON 0x8000 /**< count it against the daemon's maximum, and wait until it is below that */

/* VEV_TASK.flags */
#define VEV_TCB_MAIN 0x01
#define VEV_TCB_COUNTED 0x02
#define VEV_TCB_PREALLOCATED 0x04
#define VEV_TCB_DELETED 0x20

#define VEV_TASK_ARGUMENTS 16

/** Cast from a C-convention function of up to sixteen 32-bit arguments. */
typedef void (*VEV_TASK_FUNCTION)(void);

/** A task's control block, valid until the task ends. A program may set `cleanUp`; the rest is the library's. */
typedef struct VEV_TASK {
    void* thread;
    void* startEvent;
    struct VEV_TASK* next;
    uint32_t flags;
    VEV_TASK_FUNCTION function;
    uint32_t arguments[VEV_TASK_ARGUMENTS];
    void (*cleanUp)(void);
    uint32_t reserved[5];
} VEV_TASK;
VEV_ASSERT_SIZE(VEV_TASK, 108);

/** Makes the calling thread the first task. VevInitTasking chooses the cooperative mode. */
VEV_STATUS WINAPI VevInitTasking(void);
VEV_STATUS WINAPI VevInitTaskingEx(uint16_t mode);
/** Runs a function with `count` arguments as a new task; null when its thread cannot be started. */
VEV_TASK* VevCreateTask(uint32_t flags, VEV_TASK_FUNCTION function, unsigned count, ...);
/** The body of a task's thread. Does not return. */
void WINAPI VevStartTask(VEV_TASK* task);
/** Ends the calling task, without unwinding its stack. */
void WINAPI VevTerminateTask(void);
/** Ends a task: a cooperative one when it next returns from blocking, any other at once. */
void WINAPI VevDeleteTask(VEV_TASK* task);
/** Sleeps, and lets the other tasks run. */
void WINAPI VevDelayTask(uint32_t seconds);

/** Wakes one task that waits for the event, or all. It is not remembered when none waits. At most 256 ids exist. */
VEV_STATUS WINAPI VevPostTaskEvent(uint32_t id, uint16_t all);
/** Waits for an event. */
VEV_STATUS WINAPI VevWaitTaskEvent(uint32_t id);
/** The same for at most so many seconds, or without limit for -1. Running out of time also gives 0. */
VEV_STATUS WINAPI VevTimeoutWaitTaskEvent(uint32_t id, int32_t seconds);

/* The operations of a CRITICAL_SECTION. */
VEV_STATUS WINAPI VevInitMutex(void* section);
VEV_STATUS WINAPI VevDeleteMutex(void* section);
VEV_STATUS WINAPI VevLockMutex(void* section);
VEV_STATUS WINAPI VevUnlockMutex(void* section);

/** Traces on the standard output: 2 WinSock errors, 4 the daemon, 8 calls, 0x200 events, 0x400 tasks. */
void WINAPI VevTaskDebug(uint32_t topics);

/* Sockets that let the other tasks run while they block. The first four are WinSock's, the last two native. */
VEV_STATUS WINAPI VevTaskSocketAccept(uint32_t listener, VEV_SOCKET_REQ* request);
VEV_STATUS WINAPI VevTaskSocketConnect(VEV_SOCKET_REQ* request);
VEV_STATUS WINAPI VevTaskSocketTcpReceive(VEV_SOCKET_REQ* request);
VEV_STATUS WINAPI VevTaskSocketTcpSend(VEV_SOCKET_REQ* request);
VEV_STATUS WINAPI VevTaskSocketReceive(VEV_SOCKET_REQ* request);
VEV_STATUS WINAPI VevTaskSocketSend(VEV_SOCKET_REQ* request);
/** Not supported: a fatal error. */
void WINAPI VevTaskSocketWait(void);

/* The daemon */

/** The revision with which a daemon answers searches. */
#define VEV_DAEMON_REVISION 80000
#define VEV_DAEMON_SOCKETS 3

typedef struct VEV_PARSED_CALL {
    uint16_t interfaceId;
    uint16_t sequence;
    uint16_t dataOffset; /**< where the call's fields start in the buffer */
} VEV_PARSED_CALL;
VEV_ASSERT_SIZE(VEV_PARSED_CALL, 6);

typedef struct VEV_TASKER_FUNCTIONS {
    /**
     * Serves one call, as a task, and must end with VevFinishUpDg. `index` is the procedure plus 256 for each version
     * that the call is older than the highest. `buffer` is from malloc and holds `request->count` bytes.
     */
    void (*dispatch)(VEV_SOCKET_REQ* request, uint32_t index, VEV_PORT* caller, uint8_t* buffer, VEV_PARSED_CALL* call);
    void(WINAPI* reportError)(VEV_STATUS status, const VEV_PORT* caller);
    void(WINAPI* initialise)(void);
    void(WINAPI* callStarted)(uint16_t procedure, uint32_t first, uint32_t second, VEV_TIME_T start);
    void(WINAPI* callEnded)(uint16_t procedure, uint32_t first, uint32_t second, VEV_TIME_T end, uint32_t seconds);
    /** Sees the datagrams that come from port number 0. */
    void(WINAPI* rawMessage)(VEV_SOCKET_REQ* request, uint8_t* buffer);
} VEV_TASKER_FUNCTIONS;

/** Stores the range of interface versions that the daemon serves, and every function that is not null. */
VEV_STATUS WINAPI VevRegisterTaskerFunctions(uint16_t count, uint16_t highestVersion, uint16_t lowestVersion,
                                             const VEV_TASKER_FUNCTIONS* functions);
/** Says how many calls may run at once, and starts threads for so many of them ahead of time. */
void WINAPI VevConfigDaemon(int32_t taskFlags, uint32_t mostTasks, uint32_t preallocated);

typedef struct VEV_DAEMON_DESCRIPTION {
    uint16_t count;
    struct {
        uint16_t kind;
        uint16_t portWord;
    } sockets[VEV_DAEMON_SOCKETS];
} VEV_DAEMON_DESCRIPTION;

typedef struct VEV_DAEMON_ADDRESSES {
    uint16_t count;
    struct {
        uint32_t reserved;
        VEV_PORT port;
    } addresses[VEV_DAEMON_SOCKETS];
} VEV_DAEMON_ADDRESSES;

/** Opens the daemon's sockets and reports their ports. Returns the status of the last that could not be opened. */
VEV_STATUS WINAPI VevInitDaemonMP(const VEV_DAEMON_DESCRIPTION* description, VEV_DAEMON_ADDRESSES* addresses);
/** Opens one native socket, or ends the process with exit code 1. */
uint32_t WINAPI VevInitDaemon(uint32_t portWord, VEV_PORT* port);
/** Answers searches and dispatches calls. Does not return. */
void WINAPI VevBecomeDaemon(uint32_t unused, uint32_t taskFlags);

/** Says whether a search is to be answered. The default asks whether VEV_DAEMON_REVISION lies in the range. */
typedef int(WINAPI* VEV_ACCEPT_CALL)(uint32_t lowest, uint32_t highest, uint16_t selectorLength,
                                     const uint8_t* selector, VEV_SOCKET_REQ* request, uint16_t queryKind,
                                     uint16_t queryVersion);
/** Both return what they are given; the daemon never calls the second. */
VEV_ACCEPT_CALL WINAPI VevSetAcceptCall(VEV_ACCEPT_CALL accept);
VEV_TASK_FUNCTION WINAPI VevSetWaitCall(VEV_TASK_FUNCTION wait);

/* Replies */

/** Writes a rejection and returns its length. */
uint16_t WINAPI VevReject(uint8_t* buffer, VEV_STATUS status);
/**
 * Makes `*buffer`, of `currentSize` bytes, hold a reply of `size` (at most 12000), and writes the header of a result
 * or, with a `*status`, of an error. Without memory `*status` becomes VEV_NO_MEMORY. Returns the header's length.
 */
uint16_t WINAPI VevGuaranteeBuf(uint8_t** buffer, VEV_STATUS* status, int32_t size, uint32_t currentSize);
/** Sends a reply, unless its length is 0, and ends the call. A reply sent with `isDatagram` stays the caller's to free.
 */
void WINAPI VevFinishUpDg(VEV_SOCKET_REQ* request, uint32_t length, uint8_t* buffer, uint16_t isDatagram);
/** 0 when there is memory for so long a value; otherwise reports that, writes the error reply and returns 1. */
int WINAPI VevTestDynSize(int32_t length, uint8_t* buffer);

VEV_END_DECLARATIONS
