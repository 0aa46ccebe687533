/* ORXNT: the two local ports of the workstation service, from both ends, and the state of that service. */
#pragma once

#include "orvex/types.h"

VEV_BEGIN_DECLARATIONS

#define VEV_SERVICE_LIBRARY "orxnt.dll"
#define VEV_WORKSTATION_SERVICE "OrvexWorkstation"
#define VEV_WS_PORT_NAME "\\IpOrvexWorkstation"
#define VEV_NETMSG_PORT_NAME "\\OrvexPopmsg"

/* Requests */

#define VEV_IP_MAX_DATA 232
#define VEV_IP_MAX_WORKERS 32

#define VEV_WS_IS_RUNNING 4
#define VEV_WS_INSTALL_EVENT_LOGGING 5
#define VEV_WS_LOCAL_MESSAGE 6

/** A request to the workstation service, and its reply. */
typedef struct VEV_WS_REQUEST {
    uint32_t code;
    VEV_UNNAMED union {
        struct {
            uint32_t result;
            char name[16];
            char text[64];
        } call;
        struct {
            uint8_t flags;
            char text[83];
        } message; /**< VEV_WS_LOCAL_MESSAGE */
    };
} VEV_WS_REQUEST;
VEV_ASSERT_SIZE(VEV_WS_REQUEST, 88);

/**
 * Serves one request, on any of the server's workers. `data` has VEV_IP_MAX_DATA bytes, zero behind the request.
 * Non-zero sends it back as the reply; with 0 the caller's CallSvc fails.
 */
typedef int(WINAPI* VEV_IP_CALLBACK)(void* data);

/** A running server. The caller keeps the record from StartIpServer until after StopIpServer. */
typedef struct VEV_IP_SERVER {
    void* state;
} VEV_IP_SERVER;

/** Serves a local port. Returns 0, 1 when `workers` is not 1 to 32, or the status with which the port was refused. */
uint32_t WINAPI StartIpServer(const char* portName, VEV_IP_SERVER* server, uint32_t workers, VEV_IP_CALLBACK callback);
/** Closes the port and waits for the requests being served. */
void WINAPI StopIpServer(VEV_IP_SERVER* server);
/** Sends one request and waits for the reply. Returns 0 or an NT status, and then leaves `reply` as it was. */
uint32_t WINAPI CallSvc(const char* portName, const void* request, uint32_t requestLength, void* reply,
                        uint32_t replyLength);

/** 0 when the workstation service answers, 1 when it does not. */
uint32_t WINAPI IsOrvexRunning(void);
/** Has the service register its event sources. Returns its result, or the NT status of the call. */
uint32_t WINAPI InstallOrvexEventLogging(void);
/** Has the service deliver up to 82 characters as a network message without a sender. Always returns 0. */
uint32_t WINAPI SendLocalMsg(const char* text, int flags);

/* Network messages */

#define VEV_NETMSG_MESSAGE 1
#define VEV_NETMSG_QUIT 2

/** A network message as a receiver sees it. */
typedef struct VEV_NETMSG_BODY {
    VEV_PORT sender; /**< all zero for a local message */
    VEV_TIME_T time;
    uint8_t flags;
    uint8_t length; /**< the low 8 bits of the length before the text was cut */
    char text[82];
} VEV_NETMSG_BODY;

typedef struct VEV_NETMSG {
    uint32_t kind; /**< in an answer, the receiver's result */
    VEV_NETMSG_BODY body;
} VEV_NETMSG;
VEV_ASSERT_SIZE(VEV_NETMSG, 108);

#define VEV_NETMSG_MAX_RECEIVERS 16
/** The receiver that a null name stands for. */
#define VEV_NETMSG_DEFAULT_RECEIVER "POPMSG"

/* Operations */
#define VEV_NETMSG_REGISTER 1
#define VEV_NETMSG_UNREGISTER 2
/* Answers */
#define VEV_NETMSG_ACCEPTED 0
#define VEV_NETMSG_TABLE_FULL 1
#define VEV_NETMSG_NAME_TAKEN 2
#define VEV_NETMSG_NO_SUCH_NAME 3

/** What a program says when it connects to the message port. */
typedef struct VEV_NETMSG_CONNECT {
    uint32_t operation; /**< the server puts its answer here */
    char name[16];
} VEV_NETMSG_CONNECT;
VEV_ASSERT_SIZE(VEV_NETMSG_CONNECT, 20);

/** Gets each message, which it may change for the receivers after it. */
typedef uint32_t(WINAPI* VEV_NETMSG_CALLBACK)(VEV_NETMSG_BODY* message);

/** Opens the message port. Returns 0, or the status with which the port was refused. */
uint32_t WINAPI StartPopmsgServer(void);
/** Tells every receiver to quit and closes the port. */
void WINAPI StopPopmsgServer(void);
/** Passes a message through the receivers, the newest first. It comes back as the last of them answered it. */
void WINAPI SendPopmsg(VEV_NETMSG* message);
/**
 * Receives messages on the calling thread until told to quit, and then returns 0. A refusal returns
 * VEV_NETMSG_TABLE_FULL or VEV_NETMSG_NAME_TAKEN, a failure of the port its NT status.
 */
uint32_t WINAPI VevPopmsgConnect(const char* name, VEV_NETMSG_CALLBACK callback);
/** Makes the receiver of that name quit, in whichever process it runs. Always returns 0. */
uint32_t WINAPI VevPopmsgDisconnect(const char* name);

/* The service */

#define VEV_WS_STOPPED 0
#define VEV_WS_RUNNING 1
#define VEV_WS_STARTING 2 /**< also: not running, but set to start by itself */
#define VEV_WS_NOT_INSTALLED 5

/* The registered window messages that all top-level windows get when the service changes its state */
#define OXM_START "OXM_START"
#define OXM_PAUSE "OXM_PAUSE"
#define OXM_CONTINUE "OXM_CONTINUE"
#define OXM_STOP "OXM_STOP"

/* The service's exit codes when it refuses to start */
#define VEV_WS_AWAITS_RESTART 1058 /**< setup has left files to be replaced when Windows restarts */
#define VEV_WS_SETUP_RUNS 1055

/** Starts the service unless it runs. Returns 0 or a Win32 error. */
uint32_t WINAPI VevStartWorkstation(void);
/** One of the four states above, after waiting up to `milliseconds` for VEV_WS_STARTING to pass. */
uint32_t WINAPI WaitServiceStart(uint32_t milliseconds);
/** The same without waiting. */
uint32_t WINAPI VevGetWorkstationStatus(void);
/** The service's Win32 exit code; -1 when it cannot be read. */
int32_t WINAPI VevGetWorkstationExitCode(void);

VEV_END_DECLARATIONS
