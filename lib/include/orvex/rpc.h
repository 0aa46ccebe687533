/* The datagram remote procedure call through which every service is reached, and how services are found. */
#pragma once

#include "orvex/sockets.h"

VEV_BEGIN_DECLARATIONS

/* Message types */
#define VEV_RPC_CALL 0
#define VEV_RPC_REJECTION 1
#define VEV_RPC_RESULT 2
#define VEV_RPC_ERROR 3
#define VEV_RPC_NOTICE 13

#define VEV_RPC_CALL_HEADER_SIZE 12
#define VEV_RPC_REPLY_HEADER_SIZE 4
/** The interface that every service answers about itself. Its calls carry interface id 0. */
#define VEV_RPC_STATUS_INTERFACE 9002

/** The start of a message; every field is big-endian. A result has only the first two. */
typedef struct VEV_RPC_HEADER {
    uint16_t type;
    uint16_t notice;
    uint16_t interfaceId; /**< in a rejection or an error: the status */
    uint16_t reserved;
    uint16_t version;
    uint16_t procedure;
} VEV_RPC_HEADER;
VEV_ASSERT_SIZE(VEV_RPC_HEADER, VEV_RPC_CALL_HEADER_SIZE);

typedef struct VEV_RPC_CONTEXT {
    uint16_t interfaceId; /**< in */
    uint16_t replyLength; /**< out: the whole reply, never less than dataOffset */
    uint16_t dataOffset;  /**< out: where the reply's fields start */
} VEV_RPC_CONTEXT;
VEV_ASSERT_SIZE(VEV_RPC_CONTEXT, 6);

/**
 * Calls a procedure. `*buffer` is the request, from malloc, with room for the header in front; it is wiped and freed
 * whatever happens. Afterwards `*buffer` is the reply, which the caller frees, or null: after a failure, and when
 * `timeout`, in ticks, is below 1 and so no reply is awaited.
 */
VEV_STATUS WINAPI _CallRemoteDg(const VEV_PORT* destination, uint16_t procedure, uint8_t** buffer,
                                VEV_RPC_CONTEXT* context, uint16_t length, int32_t timeout, uint16_t version,
                                int32_t expectedReplySize);

/*
 * Marshallers for hand-written stubs. Each returns the number of wire bytes that it covers, and does nothing once
 * `*error` is set. `limit` is the size of the text's buffer; longer texts are cut. The unpackers cannot see where a
 * message ends, so the caller must first check the length word against VEV_RPC_CONTEXT.replyLength.
 */
#define VEV_MARSHAL_COUNT 0
#define VEV_MARSHAL_WRITE 1
#define VEV_MARSHAL_WRITE_AND_FREE 2

/** Writes a header. `value` is the version of a call, the status of a rejection or error, or a notice's value. */
void WINAPI _Header(uint8_t* buffer, uint16_t type, uint16_t procedure, uint16_t value);
/** Packs a counted string. */
uint16_t WINAPI _PStringPE(const char* text, uint8_t* position, uint16_t mode, uint16_t limit, uint16_t* error);
uint16_t WINAPI _PString(const char* text, uint8_t* position, uint16_t mode, uint16_t limit);
/** Unpacks a counted string. */
uint16_t WINAPI _UStringPE(char* text, const uint8_t* position, uint16_t mode, uint16_t limit, uint16_t* error);
uint16_t WINAPI _UString(char* text, const uint8_t* position, uint16_t mode, uint16_t limit);
/** Packs a string from malloc, and frees it in mode VEV_MARSHAL_WRITE_AND_FREE. */
uint16_t WINAPI _PtrPStringPE(char* text, uint8_t* position, uint16_t mode, uint16_t limit, uint16_t* error);
uint16_t WINAPI _PtrPString(char* text, uint8_t* position, uint16_t mode, uint16_t limit);
/** Unpacks into a new string from malloc (null when memory has run out); in mode 0 into the buffer at `*text`. */
uint16_t WINAPI _PtrUStringPE(char** text, const uint8_t* position, uint16_t mode, uint16_t limit, uint16_t* error);
uint16_t WINAPI _PtrUString(char** text, const uint8_t* position, uint16_t mode, uint16_t limit);

/* The sockets under the calls: native ones for `kind` VEV_FAMILY_NATIVE, WinSock's for any other. */
#define VEV_SOCKET_KIND_IP 9

VEV_STATUS WINAPI RpcOpenSocket(uint32_t* socket, uint32_t kind, uint32_t type, uint16_t protocol, VEV_PORT* local,
                                uint16_t portWord);
VEV_STATUS WINAPI RpcSocketSend(uint32_t kind, uint32_t type, VEV_SOCKET_REQ* request);
VEV_STATUS WINAPI RpcSocketReceive(uint32_t kind, uint32_t type, VEV_SOCKET_REQ* request);
VEV_STATUS WINAPI RpcSocketWait(uint32_t first, uint16_t second);
VEV_STATUS WINAPI RpcCloseSocket(uint32_t socket, uint32_t kind, uint32_t type);

#ifdef VEV_BUILDING_TOOLKIT
#define VEV_EXPORTED_DATA extern
#else
#define VEV_EXPORTED_DATA extern __declspec(dllimport)
#endif

/* The calls' socket cache, as replaceable hooks: take a socket for a destination, give it back, close it. */
typedef VEV_STATUS(WINAPI* VEV_LOCATE_HOOK)(uint32_t kind, uint32_t type, const VEV_PORT* destination, uint32_t* socket,
                                            uint32_t key);
typedef VEV_STATUS(WINAPI* VEV_SOCKET_HOOK)(uint32_t socket, uint32_t kind, uint32_t type);
VEV_EXPORTED_DATA VEV_LOCATE_HOOK v__locate;
VEV_EXPORTED_DATA VEV_SOCKET_HOOK v__release;
VEV_EXPORTED_DATA VEV_SOCKET_HOOK v__kill;

/* Service types, which are also the services' well-known port numbers. */
#define VEV_SERVICE_MAIL 4
#define VEV_SERVICE_SERVER 7
#define VEV_SERVICE_DIRECTORY 15
#define VEV_SERVICE_LOGIN 19
#define VEV_SERVICE_DVDA 35

/* Query kinds. A patient query makes every later search of the process wait longer for answers. */
#define VEV_QUERY_USUAL 4
#define VEV_QUERY_PATIENT 6

#define VEV_HIGHEST_REVISION 99999

typedef struct VEV_FOUND_SERVICE {
    uint32_t revision;
    VEV_PORT port;
} VEV_FOUND_SERVICE;
VEV_ASSERT_SIZE(VEV_FOUND_SERVICE, 20);

/**
 * Broadcasts, up to three times, for services of a type whose revision lies in a range. The scope values and the four
 * selectors (at most 255 bytes each) are the service's to interpret. `count` is the capacity of `found` on entry and
 * the number of answers on return. VEV_TIMED_OUT when nobody answers.
 */
VEV_STATUS WINAPI VevFindServices(uint16_t queryKind, uint16_t type, uint8_t firstScope, uint8_t secondScope,
                                  uint32_t lowest, uint32_t highest, uint16_t length1, const void* selector1,
                                  uint16_t length2, const void* selector2, uint16_t length3, const void* selector3,
                                  uint16_t length4, const void* selector4, int32_t* count, VEV_FOUND_SERVICE* found,
                                  uint32_t socketKind);
/** VevFindServices with the usual query, over the protocol that is available. */
VEV_STATUS WINAPI FindRevs(uint16_t type, uint8_t firstScope, uint8_t secondScope, uint32_t lowest, uint32_t highest,
                           uint16_t length1, const void* selector1, uint16_t length2, const void* selector2,
                           uint16_t length3, const void* selector3, uint16_t length4, const void* selector4,
                           int32_t* count, VEV_FOUND_SERVICE* found);
/** The first service that answers, over the preferred protocol. */
VEV_STATUS WINAPI VevFindSvc(uint16_t type, VEV_PORT* port, uint8_t firstScope, uint8_t secondScope, uint32_t lowest,
                             uint32_t highest, uint16_t length1, const void* selector1, uint16_t length2,
                             const void* selector2, uint16_t length3, const void* selector3, uint16_t length4,
                             const void* selector4);
/** The same over a given kind of socket. */
VEV_STATUS WINAPI VevFindSvcMP(uint16_t type, uint32_t socketKind, VEV_PORT* port, uint8_t firstScope,
                               uint8_t secondScope, uint32_t lowest, uint32_t highest, uint16_t length1,
                               const void* selector1, uint16_t length2, const void* selector2, uint16_t length3,
                               const void* selector3, uint16_t length4, const void* selector4);
/** Any service of a type: one of revision 50000 or later, else one of 30000 or later. */
VEV_STATUS WINAPI VevEasyFindSvc(uint16_t type, VEV_PORT* port);

VEV_END_DECLARATIONS
