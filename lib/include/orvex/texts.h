/* The texts of statuses, and the help texts that servers keep. */
#pragma once

#include "orvex/directory.h"

VEV_BEGIN_DECLARATIONS

#define VEV_TEXT_UNKNOWN_CODE VEV_STATUS_CODE(5001)
#define VEV_TEXT_NOT_TRANSLATED VEV_STATUS_CODE(5029)
#define VEV_HELP_NAME_TOO_LONG VEV_STATUS_CODE(5034)
#define VEV_LANGUAGE_TOO_LONG VEV_STATUS_CODE(5035)

#define VEV_ERROR_TEXT_SIZE 256

/**
 * Words a status. 0 and the transport's statuses need no network; all others are asked of the server at `port`, or of
 * any server when it is null or the null port. When a server was known but did not answer, the call fails and still
 * writes a general text; when none was found, `text` stays as it was.
 */
VEV_STATUS WINAPI VevGetErrorText(const VEV_PORT* port, VEV_STATUS status, char text[VEV_ERROR_TEXT_SIZE]);

/* The codes of the library's own texts */
#define VEV_TEXT_NO_ERROR 2030
#define VEV_TEXT_NO_TRANSLATION 2031
#define VEV_TEXT_BAD_CODE 2032
#define VEV_TEXT_NOT_RESPONDING 2033
#define VEV_TEXT_NOT_AVAILABLE 2034
#define VEV_TEXT_NO_VERSION 2035
#define VEV_TEXT_SYSTEM_ERROR 2036 /**< "%d" in it stands for the status */
#define VEV_TEXT_SERVER_DOWN 2037

/** Points `*text` at the replacement for a code, or leaves it null to keep the text. Non-zero stops the walk. */
typedef VEV_STATUS(WINAPI* VEV_FETCH_TEXT)(uint16_t code, const char** text);

#define VEV_NO_FETCH_FUNCTION VEV_STATUS_CODE(1)
/**
 * Replaces the library's own texts, at most 127 characters each, for the whole process. Returns what `fetch` refused
 * with; `refusedCode` receives the code at which it did, or 0.
 */
VEV_STATUS WINAPI VevSetErrorText(VEV_FETCH_TEXT fetch, uint16_t* refusedCode);

/*
 * Help. A null `port` means any server, and so does the null port, which then receives the one found. Names have at
 * most 15 characters, a language 3. `size` is the buffer's on entry and what the whole text needs on return; a text
 * that is cut is no failure.
 */

#define VEV_HELP_TEXT_SIZE 1025

/** Reads the piece of a help file at `cursor`, which receives the service's next position. */
VEV_STATUS WINAPI VevGetHelpFile(const VEV_DV_SESS* session, VEV_PORT* port, const char* name, const char* language,
                                 char* text, uint16_t* size, uint16_t* cursor);
/** Reads one string of a help file. */
VEV_STATUS WINAPI VevGetHelpString(const VEV_DV_SESS* session, VEV_PORT* port, const char* name, uint16_t id,
                                   char* text, uint16_t* size);

typedef struct VEV_INTL_PREFIXES {
    uint16_t count;
    char prefixes[100][4];
} VEV_INTL_PREFIXES;
VEV_ASSERT_SIZE(VEV_INTL_PREFIXES, 402);

/** Reads the international prefixes that are kept under a name. */
VEV_STATUS WINAPI VevGetIntlPrefixes(const VEV_DV_SESS* session, VEV_PORT* port, const char* name,
                                     VEV_INTL_PREFIXES* prefixes);

VEV_END_DECLARATIONS
