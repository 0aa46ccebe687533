/*
 * Creating, moving, deleting and watching services. A service is both an object in the directory and a program that a
 * server runs; these calls keep the two in step.
 */
#pragma once

#include "orvex/servers.h"

VEV_BEGIN_DECLARATIONS

#define VEV_SVC_NOT_FOUND VEV_STATUS_CODE(5002)
#define VEV_SVC_NO_MEMORY VEV_STATUS_CODE(5004)
#define VEV_SVC_NO_PROGRAM VEV_STATUS_CODE(5005) /**< the server has no program for the service type */
#define VEV_SVC_EXISTS VEV_STATUS_CODE(5010)
#define VEV_SVC_QUOTE_IN_DESCRIPTION VEV_STATUS_CODE(1076)

#define VEV_SVC_TYPE_PRINT 3
/** A service that runs on a workstation, and so exists in the directory only. */
#define VEV_SVC_TYPE_PC_BASED 13
#define VEV_SVC_TYPE_LOGIN 17
/** What such a service has as its server. */
#define VEV_PC_BASED_SERVER "<PC-based>"

/** A service's start-up fields, or some of its users. */
typedef struct VEV_FIELD_LIST {
    uint16_t count;
    char fields[14][64];
} VEV_FIELD_LIST;
VEV_ASSERT_SIZE(VEV_FIELD_LIST, 898);

/**
 * Creates a service in the directory and on its server, and with `start` starts it. When the server refuses, the
 * directory object is removed again. `description`, `server` and `fields` may be null; without a `program` the server's
 * program for the type is taken.
 */
VEV_STATUS WINAPI VevAddSvcEx(VEV_DV_SESS* session, const char* name, const char* description, const char* server,
                              uint16_t type, const char* program, const VEV_FIELD_LIST* fields, uint16_t start);
VEV_STATUS WINAPI VevAddSvc(VEV_DV_SESS* session, const char* name, const char* description, const char* server,
                            uint16_t type, const VEV_FIELD_LIST* fields, uint16_t start);
/** Deletes a service on its server and creates it on `server`, or on the same one when that is null. */
VEV_STATUS WINAPI VevRelocateSvc(VEV_DV_SESS* session, const char* name, const char* server,
                                 const VEV_FIELD_LIST* fields, uint16_t start);
/** Deletes a service on its server and then in the directory. */
VEV_STATUS WINAPI VevDeleteSvc(VEV_DV_SESS* session, const char* name);
/** The same on a given server, where the service need not have a directory object. */
VEV_STATUS WINAPI VevDeleteSvcOnSvr(VEV_DV_SESS* session, const char* name, const char* server);

#define VEV_COMMAND_STOP 1
#define VEV_COMMAND_START 4

/** Sends a command about a service to the server that runs it. */
VEV_STATUS WINAPI VevSendSAdminCommand(VEV_DV_SESS* session, const char* name, uint16_t command);
VEV_STATUS WINAPI VevSendAdminCommand(const char* name, uint16_t command);

/** A service's program and start-up fields; both optional. `size` is the buffer's, and on return the size needed. */
VEV_STATUS WINAPI VevGetSvcFields(VEV_DV_SESS* session, const char* name, char* program, uint16_t* size,
                                  VEV_FIELD_LIST* fields);
/** A service's option word. */
VEV_STATUS WINAPI VevGetSvcOptions(const VEV_PORT* port, const char* name, uint16_t* options);

/* VEV_SVC_STATUS.state; with any other value a service runs when it has a start time. */
#define VEV_SVC_RUNNING 1
#define VEV_SVC_STOPPED 2
#define VEV_SVC_CRASHING 3
#define VEV_SVC_INCONSISTENT 4
/* The state of a print service is these bits instead. */
#define VEV_SVC_ACCEPTS_JOBS 0x1
#define VEV_SVC_PRINTS_JOBS 0x2

typedef struct VEV_SVC_STATUS {
    char name[VEV_NAME_SIZE];
    uint16_t type;
    char text[64];
    uint16_t activeUsers;
    uint32_t totalUsers;
    uint32_t startTime; /**< seconds since 1 January 1970; 0 when it has not started */
    uint16_t state;
} VEV_SVC_STATUS;
VEV_ASSERT_SIZE(VEV_SVC_STATUS, 142);

/** What the service at `port` reports about itself. */
VEV_STATUS WINAPI VevGetSvcStatus(const VEV_PORT* port, const char* name, VEV_SVC_STATUS* status);

#define VEV_SVC_USERS_PER_CALL 10

/** Some of a service's users. Start with a cursor of 0 and call until it comes back 0. */
VEV_STATUS WINAPI VevGetSvcUsers(const VEV_PORT* port, const char* name, uint32_t* cursor, VEV_FIELD_LIST* users);

/** Makes this process, a service hosted on a Windows NT server, known to that server. A status or a Windows error. */
uint32_t WINAPI VevRegisterNTSvrSvc(void);
uint32_t WINAPI VevUnregisterNTSvrSvc(void);

VEV_END_DECLARATIONS
