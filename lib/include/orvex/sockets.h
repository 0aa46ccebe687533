/* Datagram sockets of the native protocol, and the ports that they bind. */
#pragma once

#include "orvex/status.h"

VEV_BEGIN_DECLARATIONS

/* Socket types */
#define VEV_SOCKET_DATAGRAM 1
#define VEV_SOCKET_SEQUENCED 2
/** What every caller passes as a socket's protocol. */
#define VEV_ANY_PROTOCOL 0xFFFF
/** The port word that asks for any free port. Bits above the low nine are options for the driver. */
#define VEV_ANY_PORT 0

/* VEV_SOCKET_REQ.flags */
#define VEV_SOCKET_NO_WAIT 0x01
#define VEV_SOCKET_DIRECTED 0x02
#define VEV_SOCKET_CONNECTED 0x40

#define VEV_WAIT_FOREVER 0xFFFFFFFFu
/** The byte count of a VEV_SOCKET_NO_WAIT receive that found nothing. */
#define VEV_NOTHING_RECEIVED 0xFFFFFFFFu
/** The usual VEV_SOCKET_REQ.kind. */
#define VEV_DATAGRAM_DATA 1

/** One send or receive. Both the call's result and `status` must be 0 for it to have succeeded. */
typedef struct VEV_SOCKET_REQ {
    uint32_t count; /**< bytes received; with VEV_MESSAGE_TOO_LONG, the size of the waiting datagram */
    uint32_t status;
    uint32_t socket;
    void* data;
    uint32_t length; /**< of the data, or of the buffer */
    uint32_t flags;
    VEV_PORT peer;    /**< destination or sender */
    uint32_t timeout; /**< of a receive, in ticks of 200 milliseconds */
    uint32_t hops;    /**< filled by a receive */
    uint32_t kind;
} VEV_SOCKET_REQ;
VEV_ASSERT_SIZE(VEV_SOCKET_REQ, 52);

/* The Ex forms name the thread on whose behalf the socket works; VevThreadDoneEx releases what it holds. */

/** Opens a socket of `family` VEV_FAMILY_NATIVE; `local` receives its own port. */
VEV_STATUS WINAPI VevOpenSocket(uint32_t* socket, uint16_t family, uint16_t type, uint16_t protocol, VEV_PORT* local,
                                uint16_t portWord);
VEV_STATUS WINAPI VevOpenSocketEx(uint32_t* socket, uint16_t family, uint16_t type, uint16_t protocol, VEV_PORT* local,
                                  uint16_t portWord, uint32_t threadId);
/** Closes a socket. */
VEV_STATUS WINAPI VevCloseSocket(uint16_t socket);
VEV_STATUS WINAPI VevCloseSocketEx(uint16_t socket, uint32_t threadId);
/** Sends one datagram to the request's peer. */
VEV_STATUS WINAPI VevSocketSend(VEV_SOCKET_REQ* request);
VEV_STATUS WINAPI VevSocketSendEx(VEV_SOCKET_REQ* request, uint32_t threadId);
/** Receives one datagram. One that does not fit stays queued. */
VEV_STATUS WINAPI VevSocketReceive(VEV_SOCKET_REQ* request);
VEV_STATUS WINAPI VevSocketReceiveEx(VEV_SOCKET_REQ* request, uint32_t threadId);
/** Waits in the driver, which gives the two values their meaning. */
VEV_STATUS WINAPI VevSocketWait(uint32_t first, uint16_t second);
VEV_STATUS WINAPI VevSocketWaitEx(uint32_t first, uint16_t second, uint32_t threadId);
/** Ends a request that another thread is waiting in. */
VEV_STATUS WINAPI VevCancelSocketRequest(VEV_SOCKET_REQ* request);
VEV_STATUS WINAPI VevCancelSocketRequestEx(VEV_SOCKET_REQ* request, uint32_t threadId);
/** Releases what the driver holds for a thread that is about to end. */
VEV_STATUS WINAPI VevThreadDoneEx(uint32_t threadId);

/** Gets each notice and the status of the wait for it; its result goes to the driver with the next wait. */
typedef uint16_t(WINAPI* VEV_NOTIFY_CALLBACK)(uint32_t notice, VEV_STATUS status);

/**
 * Has `callback` called, on a thread of the library, for every socket notice of the process. A null callback cancels
 * the registration; called so from within the callback, the function does not return.
 */
VEV_STATUS WINAPI VevSocketNotify(VEV_NOTIFY_CALLBACK callback, uint32_t context, uint16_t initialValue);
/** Has `message` posted to `window`, an HWND, for every socket notice of the process. */
VEV_STATUS WINAPI VevSocketNotifyWindow(void* window, uint16_t message);

/** Asks the driver whether the workstation is connected by dial-in; the block is the driver's. */
VEV_STATUS WINAPI VevIsDialin(void* block);
/** The adapter's address. `length` is the buffer's on entry, the address's on return; VEV_WOULD_BLOCK if it was cut. */
VEV_STATUS WINAPI VevGetNicAddress(uint8_t* address, int32_t* length);
/** The workstation's own address. Always succeeds; `count` is 0 when there is none. */
VEV_STATUS WINAPI VevGetNetAddrs(VEV_PORT* address, uint16_t* count);

/** The soconfig selector that only an administrator of the machine's services may use. */
#define VEV_CONFIG_PRIVILEGED 11

/* Driver controls, whose values pass through unchanged. */
VEV_STATUS WINAPI soioctl(uint32_t a, uint32_t b, uint32_t c, uint32_t d, uint32_t e, uint32_t f);
VEV_STATUS WINAPI soconfig(uint32_t selector, uint32_t a, uint32_t b);
VEV_STATUS WINAPI sogparam(uint32_t a, uint32_t b, uint32_t c, uint32_t d, uint32_t e, uint32_t f, uint32_t g,
                           uint32_t h);

/** The transport status for a WinSock error. */
VEV_STATUS WINAPI VevMapIpErrno(uint32_t error);

/* Protocols */
#define VEV_PROTOCOL_NATIVE 0x01
#define VEV_PROTOCOL_IP 0x10

/** The protocols that this workstation has, narrowed by the environment variable TOL_PROTSEQ. */
uint16_t WINAPI VevGetProtocolAvail(void);
uint16_t WINAPI VevSetProtocolAvail(uint16_t protocols);
/** The protocol that this process prefers; at first the native one. */
uint16_t WINAPI VevGetProtocolPref(void);
uint16_t WINAPI VevSetProtocolPref(uint16_t protocol);

/* Ports. Where one is read, a null pointer stands for the null port. */

/** Writes the null port. */
VEV_STATUS WINAPI VevSetPortNull(VEV_PORT* port);
/** Copies a port; a null destination is ignored. */
VEV_STATUS WINAPI VevCopyPort(const VEV_PORT* source, VEV_PORT* destination);
/** 1 when all 16 bytes are equal, else 0. */
uint16_t WINAPI VevComparePorts(const VEV_PORT* left, const VEV_PORT* right);
/** Reads the fields whose pointers are not null. */
void WINAPI VevGetPortFields(const VEV_PORT* port, uint16_t* family, uint32_t* network, uint16_t* subnetwork,
                             uint16_t* number, uint8_t* firstExtra, uint8_t* secondExtra, uint32_t* extraWord);
/** Changes the fields whose pointers are not null. */
void WINAPI VevSetPortFields(const uint16_t* family, const uint32_t* network, const uint16_t* subnetwork,
                             const uint16_t* number, const uint8_t* firstExtra, const uint8_t* secondExtra,
                             const uint32_t* extraWord, VEV_PORT* port);
/** "network:subnetwork[port]" in a buffer that all threads share; a port of another family leaves it as it was. */
const char* WINAPI VevAddrToStr(const VEV_PORT* port);

/* This client has no NetBIOS. For programs that link them, these succeed, send nothing and yield zeros. */
#define VEV_NETBIOS_NAME_SIZE 16
VEV_STATUS WINAPI VevAddNbName(const char* name);
VEV_STATUS WINAPI VevDeleteNbName(const char* name);
VEV_STATUS WINAPI VevEndNbSession(uint16_t session);
VEV_STATUS WINAPI VevGetNbAdapterStatus(const char* name, void* status);
VEV_STATUS WINAPI VevResetNbAdapter(uint16_t sessions, uint16_t commands);
VEV_STATUS WINAPI VevSetNbMachineName(const char* name);
VEV_STATUS WINAPI VevSetNbPermid(const uint8_t* permanentId);
VEV_STATUS WINAPI VevSetNbService(const char* service);
VEV_STATUS WINAPI VevGetNbMachineName(char name[VEV_NETBIOS_NAME_SIZE]);
VEV_STATUS WINAPI VevGetNbService(char service[VEV_NAME_SIZE]);
VEV_STATUS WINAPI VevGetNbNameInfo(const char* name, VEV_PORT* port);

VEV_END_DECLARATIONS
