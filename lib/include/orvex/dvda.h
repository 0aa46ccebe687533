/* Directory assistance: a replicated index of the directory that answers searches by name and by attribute. */
#pragma once

#include "orvex/attributes.h"

VEV_BEGIN_DECLARATIONS

#define VEV_DVDA_BAD_MODE VEV_STATUS_CODE(1909)
#define VEV_DVDA_OTHER_LOGIN VEV_STATUS_CODE(1912) /**< the user who made the handle has logged out since */
#define VEV_DVDA_NO_MATCH VEV_STATUS_CODE(1914)
#define VEV_DVDA_NO_ATTRIBUTE VEV_STATUS_CODE(1915)
#define VEV_DVDA_NOT_INDEXED VEV_STATUS_CODE(1956)

/* The search list: the patterns that browsing offers. These return 0 when it could not be locked or written. */

/** The patterns as consecutive strings, ended by an empty one: those that fit `*size` bytes whole. */
int WINAPI VevGetDvdaContainerList(char* buffer, uint32_t* size);
/** Adds a pattern, unless it is listed already in any case. */
int WINAPI VevAddDvdaContainer(const char* pattern, int atFront);
/** Removes a pattern. */
int WINAPI VevDeleteDvdaContainer(const char* pattern);

#define VEV_DVDA_SERVICE_SIZE 256

/**
 * Chooses the workstation's service for the next search of VevGetDefaultDvdaService; null unchooses. Returns 0 when the
 * choice could not be written.
 */
int WINAPI VevSetDefaultDvdaService(const char* service);
/**
 * The chosen service, else the one that the profile entry !SETDVDA names. The outcome is remembered for the Windows
 * user, a failure too, until a call with a null buffer searches again.
 */
VEV_STATUS WINAPI VevGetDefaultDvdaService(char* service);

/** A handle of global memory. Several threads may query one session. */
typedef void* VEV_DVDA_SESSION;

#define VEV_DVDA_LABEL_SIZE 16

/** Greets the service at a port, or with none or the null port any service. VEV_TIMED_OUT when none answers. */
VEV_STATUS WINAPI VevStartDvdaSession(const VEV_PORT* service, VEV_DVDA_SESSION* session);
/** Frees the session. */
VEV_STATUS WINAPI VevEndDvdaSession(VEV_DVDA_SESSION session);
/**
 * Greets the service at `service`, or with `search` the one within `hops` that answers to `label` (empty: any), and
 * returns its port, label and name. `timeout` is in ticks. The caller closes `*socket` with VevCloseSocket.
 */
VEV_STATUS WINAPI VevOpenDvdaSocket(VEV_PORT* service, int search, char label[VEV_DVDA_LABEL_SIZE],
                                    char name[VEV_NAME_SIZE], uint32_t timeout, uint8_t hops, uint32_t* socket,
                                    uint32_t* replyWord);

/* Operations */
#define VEV_DVDA_FIRST_PAGE 1
#define VEV_DVDA_LAST_PAGE 2
#define VEV_DVDA_NEXT_PAGE 3
#define VEV_DVDA_PREVIOUS_PAGE 4
#define VEV_DVDA_PAGE_AT_PREFIX 5

/* Categories */
#define VEV_DVDA_USERS 0
#define VEV_DVDA_LISTS 1
#define VEV_DVDA_PRINT_SERVICES 2
#define VEV_DVDA_FILE_SERVICES 3
#define VEV_DVDA_ALL_SERVICES 4
#define VEV_DVDA_NICKNAMES 5

/* How a name or a value is matched */
#define VEV_DVDA_MATCH_PRESENT 0
#define VEV_DVDA_MATCH_ABSENT 1
#define VEV_DVDA_MATCH_PATTERN 2
#define VEV_DVDA_MATCH_EXACT 3

/* The status of a returned value */
#define DVDA_ATTR_STAT_OK 0
#define DVDA_ATTR_STAT_NOEXIST 1
#define DVDA_ATTR_STAT_TRUNC 2

/** The position that continues from the page before, in place of a percentage. */
#define VEV_DVDA_CONTINUE 101
/** What callers pass as a selection's selector. */
#define VEV_DVDA_ANY_SELECTOR 0xFFFF
#define VEV_DVDA_PAGE_SIZE 7
#define VEV_DVDA_PATTERN_SIZE 32
#define VEV_DVDA_MAX_CRITERIA 5
#define VEV_DVDA_MAX_VALUES 5

/** Which page is wanted. The reply overwrites the record; send it back for the neighbouring pages. */
typedef struct VEV_DVDA_QUERY {
    uint16_t op;
    uint16_t category;
    uint16_t maxRecords;                 /**< in: the most wanted; out: the number found */
    uint16_t startPosition;              /**< of the page's first name in percent; in: where a next page starts */
    uint16_t endPosition;                /**< of its last name; in: where a previous page ends */
    char pattern[VEV_DVDA_PATTERN_SIZE]; /**< the prefix of VEV_DVDA_PAGE_AT_PREFIX */
    uint16_t state[7];                   /**< the service's; zero at the start */
} VEV_DVDA_QUERY;
VEV_ASSERT_SIZE(VEV_DVDA_QUERY, 56);

typedef struct VEV_DVDA_CRITERION {
    uint16_t match;
    uint32_t vendor;
    uint32_t attribute;
    VEV_ATTR_VALUE value;
} VEV_DVDA_CRITERION;
VEV_ASSERT_SIZE(VEV_DVDA_CRITERION, 18);

/** Which names are wanted: those that match `namePattern` and meet every criterion. */
typedef struct VEV_DVDA_ATTR_SEL {
    uint16_t match;
    uint16_t selector;
    char namePattern[VEV_NAME_SIZE];
    uint16_t criterionCount;
    VEV_DVDA_CRITERION criteria[VEV_DVDA_MAX_CRITERIA];
} VEV_DVDA_ATTR_SEL;
VEV_ASSERT_SIZE(VEV_DVDA_ATTR_SEL, 160);

/** Which values are wanted with each name. Only the first `count` attributes are read. */
typedef struct VEV_DVDA_ATTR_LIST {
    uint16_t maxReplySize; /**< the service's to interpret; usually 5000 */
    uint16_t maxValueSize; /**< the size of each of the caller's value buffers, in bytes */
    uint16_t count;
    VEV_ATTR_ID attributes[VEV_DVDA_MAX_VALUES];
} VEV_DVDA_ATTR_LIST;
VEV_ASSERT_SIZE(VEV_DVDA_ATTR_LIST, 46);

/** A returned value. The caller supplies `value.data`. */
typedef struct VEV_DVDA_ATTR {
    uint32_t status;
    uint32_t vendor;
    uint32_t attribute;
    VEV_ATTR_VALUE value;
} VEV_DVDA_ATTR;
VEV_ASSERT_SIZE(VEV_DVDA_ATTR, 20);

typedef struct VEV_DVDA_RESULT {
    char* name; /**< the caller's buffer of VEV_NAME_SIZE bytes */
    uint16_t valueCount;
    VEV_DVDA_ATTR values[VEV_DVDA_MAX_VALUES];
} VEV_DVDA_RESULT;
VEV_ASSERT_SIZE(VEV_DVDA_RESULT, 106);

typedef struct VEV_DVDA_RECORD_LIST {
    uint16_t count;
    VEV_DVDA_RESULT* records; /**< the caller's, as many as the query's maxRecords */
} VEV_DVDA_RECORD_LIST;
VEV_ASSERT_SIZE(VEV_DVDA_RECORD_LIST, 6);

/** One page of names with their values. A text that is cut to maxValueSize is not terminated. */
VEV_STATUS WINAPI VevGetDvdaData(VEV_DVDA_SESSION session, VEV_DVDA_QUERY* query, const VEV_DVDA_ATTR_SEL* selection,
                                 const VEV_DVDA_ATTR_LIST* wanted, VEV_DVDA_RECORD_LIST* results);
/**
 * One attribute of one name, which comes back in full. On entry `attribute` holds the vendor and attribute numbers,
 * the buffer, and as its count the buffer's size in bytes.
 */
VEV_STATUS WINAPI VevGetDvdaAttr(VEV_DVDA_SESSION session, char name[VEV_NAME_SIZE], uint16_t category,
                                 uint16_t selector, VEV_DVDA_ATTR* attribute);

typedef struct VEV_DVDA_INDEX {
    uint32_t serviceValues[3];
    uint16_t count;
    /** The caller's, with their buffers: as many as the query's maxRecords, and no fewer than the attributes wanted. */
    VEV_ATTR_VALUE* values;
} VEV_DVDA_INDEX;
VEV_ASSERT_SIZE(VEV_DVDA_INDEX, 18);

/** One page of the values that an attribute takes. */
VEV_STATUS WINAPI VevGetDvdaAttrIndex(VEV_DVDA_SESSION session, VEV_DVDA_QUERY* query, const VEV_DVDA_ATTR_LIST* wanted,
                                      VEV_DVDA_INDEX* index);

/* Modes of VevGetDvdaNames */
#define VEV_DVDA_NAMES_ONLY 0
#define VEV_DVDA_WITH_DESCRIPTIONS 1

/** Both indexes of an empty page. */
#define VEV_DVDA_NO_INDEX 0xFFFF

/** Where the last page lay. Pass it on unchanged for the neighbouring pages. */
typedef struct VEV_DVDA_NAMES_CONTEXT {
    uint16_t firstIndex;
    uint16_t lastIndex;
    uint8_t position;
} VEV_DVDA_NAMES_CONTEXT;
VEV_ASSERT_SIZE(VEV_DVDA_NAMES_CONTEXT, 5);

typedef struct VEV_DVDA_NAME_ENTRY {
    char name[VEV_NAME_SIZE];
    uint16_t hasDescription;
    uint16_t descriptionKind; /**< 1 */
    uint16_t descriptionSize; /**< with the terminator */
    char description[656];
} VEV_DVDA_NAME_ENTRY;
VEV_ASSERT_SIZE(VEV_DVDA_NAME_ENTRY, 726);

typedef struct VEV_DVDA_NAME_LIST {
    uint16_t count;
    VEV_DVDA_NAME_ENTRY entries[VEV_DVDA_PAGE_SIZE];
} VEV_DVDA_NAME_LIST;
VEV_ASSERT_SIZE(VEV_DVDA_NAME_LIST, 5084);

/** One page of names. `count` is the number wanted, then the number returned. Each text is cut to 31 characters. */
VEV_STATUS WINAPI VevGetDvdaNames(VEV_DVDA_SESSION session, uint8_t op, uint8_t category, uint8_t* count,
                                  const uint16_t* mode, const char* namePattern, const char* descriptionPattern,
                                  const char* prefix, VEV_DVDA_NAMES_CONTEXT* context, VEV_DVDA_NAME_LIST* names);

#define VEV_DVDA_VERIFY_TEXT_SIZE 512

/** Asks what the service knows of a name. `kind`, `result` and `text` are the service's to define. */
VEV_STATUS WINAPI VevVerifyDvdaName(VEV_DVDA_SESSION session, const char* name, uint16_t kind, uint16_t* result,
                                    char text[VEV_DVDA_VERIFY_TEXT_SIZE]);

VEV_END_DECLARATIONS
