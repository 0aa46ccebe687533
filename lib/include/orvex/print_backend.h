/* ORXPSB: the capture of the DOS printer ports and their settings, which all programs of a workstation share. */
#pragma once

#include "orvex/types.h"

VEV_BEGIN_DECLARATIONS

#define VEV_PSB_LIBRARY "orxpsb.dll"

/** Ports are numbered from 0, which is LPT1. All have settings; PsbPsFunction captures only the first three. */
#define VEV_PSB_PORTS 256
#define VEV_PSB_DOS_PORTS 3
#define VEV_PSB_TEXT_SIZE 64
#define VEV_PSB_FORM_SIZE 32

/** The auto-reset event that the print redirector creates for a port, and the pipe it serves; both take port + 1. */
#define VEV_PSB_EVENT_FORMAT "VevPopprint_LPT%d"
#define VEV_PSB_PIPE_FORMAT "\\\\.\\pipe\\VEV_LPT%d"

#define VEV_PSB_BAD_PORT VEV_STATUS_CODE(4001)      /**< also: the port's device name cannot be redefined */
#define VEV_PSB_NO_REDIRECTOR VEV_STATUS_CODE(4010) /**< the print redirector did not take the signal */

/* Signals for the print redirector */
#define VEV_PSB_SIGNAL_NONE 0
#define VEV_PSB_SIGNAL_START 1
#define VEV_PSB_SIGNAL_STOP 2
#define VEV_PSB_SIGNAL_JOB 3
#define VEV_PSB_SIGNAL_EXIT 4

/* States of a port, which the print redirector sets */
#define VEV_PSB_STATE_JOB_OPEN 1
#define VEV_PSB_STATE_SERVING 2
#define VEV_PSB_STATE_BUSY 3 /**< it is handling a signal */

/* The defaults of batch printing */
#define VEV_PSB_ENV_DESTINATION 2
#define VEV_PSB_ENV_BANNER 4

/* Functions of PsbPsFunction. A text that does not fit its field is ignored; numbers have 32 bits. */
#define VEV_PSB_START_CAPTURE 513
#define VEV_PSB_END_CAPTURE 514
#define VEV_PSB_GET_CAPTURED 517 /**< two numbers: 0, and a bit for each captured DOS port */
#define VEV_PSB_GET_BANNER 524
#define VEV_PSB_SET_BANNER 528
#define VEV_PSB_GET_PRINTER 526
#define VEV_PSB_SET_PRINTER 530
#define VEV_PSB_GET_TIMEOUT 527
#define VEV_PSB_SET_TIMEOUT 531 /**< the low 16 bits, in seconds; 0 is never */
#define VEV_PSB_GET_NO_BANNER 532
#define VEV_PSB_SET_NO_BANNER 533
#define VEV_PSB_GET_FORM 534
#define VEV_PSB_SET_FORM 535
#define VEV_PSB_GET_FORMAT 545
#define VEV_PSB_SET_FORMAT 556
#define VEV_PSB_GET_SETTING_A 549
#define VEV_PSB_SET_SETTING_A 560
#define VEV_PSB_GET_SETTING_B 547
#define VEV_PSB_SET_SETTING_B 558
#define VEV_PSB_GET_SETTING_C 546
#define VEV_PSB_SET_SETTING_C 557 /**< a minute of the day; 0xFFFF is none, and reads back as -1 */
#define VEV_PSB_GET_SETTING_D 564
#define VEV_PSB_SET_SETTING_D 563

/** A port's part of the shared block. */
typedef struct VEV_PSB_SLOT {
    uint32_t signal;
    uint32_t serving;
    uint32_t redirected;
    uint32_t jobOpen;
    uint32_t busy;
    char printer[VEV_PSB_TEXT_SIZE];
    char banner[VEV_PSB_TEXT_SIZE];
    char form[VEV_PSB_FORM_SIZE];
    char format[VEV_PSB_TEXT_SIZE];
    uint32_t noBanner;
    uint32_t timeout;
    uint32_t countDown;
    uint32_t settingA;
    uint32_t settingB;
    int32_t settingC;
    uint32_t settingD;
} VEV_PSB_SLOT;
VEV_ASSERT_SIZE(VEV_PSB_SLOT, 272);

/** Captures a port for a printer, whose name has at most 63 characters. */
VEV_STATUS WINAPI PsbConnectQueue(uint32_t port, const char* printer);
/** Ends the capture of a port; no error when it was not captured. */
VEV_STATUS WINAPI PsbDisconnectQueue(uint32_t port);
/** 1 and the printer's name, in 64 bytes, when the port is captured; else 0. */
int WINAPI PsbGetQueue(uint32_t port, char* printer);
/** Reads or changes a port's setting through `buffer`. An unknown function gives 0 and an empty text. */
VEV_STATUS WINAPI PsbPsFunction(uint32_t port, uint32_t function, void* buffer);
/** Reads a default of batch printing into 64 bytes. */
void WINAPI PsbGetEnv(uint32_t kind, char* buffer);
/** Sets a default of batch printing; a text of 64 characters or more is ignored. */
void WINAPI PsbSetEnv(uint32_t kind, const char* text);
/** Gives all ports, and batch printing, the settings that they had at first: the next user must not inherit them. */
void WINAPI PsbRestoreSettings(void);

/** Signals the port's redirector: 1 when delivered, and also for a bad port; 0 when nobody serves it or takes it. */
int WINAPI PsbSetSignal(uint32_t signal, uint32_t port);
/** Takes the pending signal. */
uint32_t WINAPI PsbGetSignal(uint32_t port);
/** Sets one of the VEV_PSB_STATE values. */
void WINAPI PsbSetState(uint32_t port, uint32_t kind, uint32_t value);
/** Reads one of the VEV_PSB_STATE values. */
uint32_t WINAPI PsbGetState(uint32_t port, uint32_t kind);
/** The seconds after which an idle job ends; -1 for never, 0 for a bad port. */
int32_t WINAPI PsbGetTimeout(uint32_t port);
/** Starts the count of a job's idle seconds. */
void WINAPI PsbSetCounter(uint32_t port, uint32_t value);
/** Returns the count, then lowers it unless it is 0. */
uint32_t WINAPI PsbCountDown(uint32_t port);

VEV_END_DECLARATIONS
