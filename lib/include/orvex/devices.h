/* The request blocks of the client's kernel drivers. Programs use the functions of the other headers instead. */
#pragma once

#include "orvex/sockets.h"

VEV_BEGIN_DECLARATIONS

/* The protocol stack. Each Windows user has a device of this name followed by the user's. */
#define VEV_STACK_DEVICE "\\Device\\OrvexCommStack\\"
#define VEV_STACK_CONTROL_CODE 0xFDE82000

/* Opcodes, with their arguments */
#define VEV_OP_OPEN_SOCKET 1    /**< VEV_SOCKET_OPEN */
#define VEV_OP_SEND 2           /**< VEV_SOCKET_REQ */
#define VEV_OP_RECEIVE 3        /**< VEV_SOCKET_REQ */
#define VEV_OP_CLOSE_SOCKET 4   /**< uint16_t */
#define VEV_OP_WAIT 5           /**< VEV_SOCKET_WAIT */
#define VEV_OP_NOTIFY_WINDOW 7  /**< VEV_SOCKET_NOTIFY */
#define VEV_OP_OPEN_SESSION 8   /**< none */
#define VEV_OP_NOTIFY 11        /**< VEV_SOCKET_NOTIFY */
#define VEV_OP_IS_DIALIN 12     /**< the caller's block */
#define VEV_OP_IOCTL 13         /**< six uint32_t */
#define VEV_OP_CANCEL 18        /**< VEV_SOCKET_REQ */
#define VEV_OP_DONE 19          /**< none; thread id 0 means the process */
#define VEV_OP_NIC_ADDRESS 20   /**< VEV_NIC_ADDRESS */
#define VEV_OP_CONFIGURE 23     /**< three uint32_t */
#define VEV_OP_GET_PARAMETER 24 /**< eight uint32_t */

typedef struct VEV_SOCKET_CALL {
    uint16_t opcode;
    VEV_STATUS result;
    uint32_t processId;
    uint32_t threadId;
    void* argument;
} VEV_SOCKET_CALL;
VEV_ASSERT_SIZE(VEV_SOCKET_CALL, 16);

typedef struct VEV_SOCKET_OPEN {
    uint16_t reserved1;
    uint16_t family;
    uint16_t type;
    uint16_t protocol;
    uint16_t reserved2;
    uint16_t portWord;
    uint32_t* socket;
    VEV_PORT* local;
} VEV_SOCKET_OPEN;
VEV_ASSERT_SIZE(VEV_SOCKET_OPEN, 20);

typedef struct VEV_SOCKET_WAIT {
    uint16_t reserved;
    uint16_t second;
    uint32_t first;
} VEV_SOCKET_WAIT;
VEV_ASSERT_SIZE(VEV_SOCKET_WAIT, 8);

typedef struct VEV_NIC_ADDRESS {
    int16_t length;
    uint8_t bytes[6];
} VEV_NIC_ADDRESS;
VEV_ASSERT_SIZE(VEV_NIC_ADDRESS, 8);

/* VEV_SOCKET_NOTIFY.state */
#define VEV_NOTIFY_REGISTER 1
#define VEV_NOTIFY_FIRST_WAIT 2
#define VEV_NOTIFY_NEXT_WAIT 3

typedef struct VEV_SOCKET_NOTIFY {
    uint32_t reserved;
    uint16_t value; /**< the message to post, or what the callback returned last */
    VEV_NOTIFY_CALLBACK callback;
    uint32_t context;
    void* window;
    uint32_t state;
    uint32_t notice;
} VEV_SOCKET_NOTIFY;
VEV_ASSERT_SIZE(VEV_SOCKET_NOTIFY, 26);

/* The redirectors. A mapped drive's DOS device points below VEV_FILE_REDIRECTOR. */
#define VEV_FILE_REDIRECTOR "\\Device\\OrvexIFS"
#define VEV_PRINT_REDIRECTOR "\\Device\\OrvexPS"
#define VEV_RDR_CONTROL_FILE "\\TOLV"
#define VEV_RDR_CONTROL_CODE 0x142000

/** The file-system control with which the workstation service tells the file redirector that it runs. */
#define VEV_RDR_SERVICE_STARTED 0x100004

/* The virtual devices of Windows 95, and their controls */
#define VEV_STACK_95 "\\\\.\\TolCom"
#define VEV_REDIRECTOR_95 "\\\\.\\OrvexIFS"
#define VEV_CONTROL_REQUEST_95 0xBC /**< a VEV_RDR_REQUEST; for the stack, the uint16_t message of its notices */
#define VEV_CONTROL_TEXT_95 0xBD    /**< VEV_DRIVER_TEXT */

/** One of the messages that a virtual device shows, in the user's language. */
typedef struct VEV_DRIVER_TEXT {
    uint32_t index;
    const char* text;
} VEV_DRIVER_TEXT;
VEV_ASSERT_SIZE(VEV_DRIVER_TEXT, 8);

/* VEV_RDR_REQUEST.function */
#define VEV_RDR_COMMAND 0     /**< TolCmd */
#define VEV_RDR_READ_VALUE 7  /**< value */
#define VEV_RDR_WRITE_VALUE 8 /**< value */

/* VEV_RDR_REQUEST.service_id */
#define VEV_RDR_FILE_SERVICE 4
#define VEV_RDR_PRINT_SERVICE 5
#define VEV_RDR_POPUP_SERVICE 8

/* VEV_RDR_REQUEST.TolCmd, with the member that each uses */
#define VEV_RDR_POPUP_STARTED 5
#define VEV_RDR_DRIVE_LEVEL 11   /**< level */
#define VEV_RDR_SET_MAPPING 17   /**< mapping */
#define VEV_RDR_GET_MAPPING 18   /**< mapping */
#define VEV_RDR_GET_VARIABLE 19  /**< variable */
#define VEV_RDR_SET_VARIABLE 20  /**< variable */
#define VEV_RDR_OPEN_FILES 22    /**< openFiles */
#define VEV_RDR_ACCESS_RIGHTS 27 /**< rights */
#define VEV_RDR_PROTECTION 28    /**< protection */
#define VEV_RDR_SERVICE_STOPPED 32
#define VEV_RDR_OPEN_FILE_NAMES 33 /**< openFileNames */
#define VEV_RDR_POPUP_CHECK 37     /**< value */

/* The answers to VEV_RDR_POPUP_CHECK; any other means silence. */
#define VEV_POPUP_SHOW 1
#define VEV_POPUP_BEEP 2

/** Input and output alike; drives count from 1 for A:. Unused bytes are zero. */
typedef struct VEV_RDR_REQUEST {
    uint16_t function;
    uint16_t service_id;
    uint16_t TolCmd;
    VEV_UNNAMED union {
        uint8_t data[108];
        uint32_t value;
        struct {
            uint8_t drive;
            uint16_t level;
        } level;
        struct {
            uint8_t drive;
            uint8_t flag;
            char path[VEV_NAME_SIZE]; /**< empty removes the mapping */
            char* root;
            uint32_t reserved;
            char device[30]; /**< out: what the drive letter is to be bound to */
            uint16_t kind;
            VEV_STATUS status;
        } mapping;
        struct {
            uint16_t id;
            uint16_t size;
            void* value;
        } variable;
        struct {
            uint8_t drive;
            uint8_t reserved;
            uint16_t count;
        } openFiles;
        struct {
            char* names; /**< out: each with its terminator, and an empty one at the end */
            uint32_t size;
            uint16_t reserved[3];
            uint16_t drive;
        } openFileNames;
        struct {
            uint8_t drive;
            uint8_t operation;
            const void* request;
            uint16_t requestLength;
            void* reply;
            uint16_t replySize;
            VEV_STATUS status;
        } rights;
        struct {
            uint16_t operation;
            VEV_STATUS status;
            uint16_t isProtected;
            uint16_t kind;
            const char* name;
        } protection;
    };
} VEV_RDR_REQUEST;
VEV_ASSERT_SIZE(VEV_RDR_REQUEST, 114);

VEV_END_DECLARATIONS
