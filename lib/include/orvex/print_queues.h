/* The administration of a print queue (ORXPS32): its switches and settings, paper formats, destinations, filters. */
#pragma once

#include "orvex/print.h"

VEV_BEGIN_DECLARATIONS

/** Whether the queue prints its jobs: 1 or 0. */
VEV_STATUS WINAPI VevGetPrintingState(const VEV_PRINT_SESS* session, uint16_t* printing);
VEV_STATUS WINAPI VevEnablePrinting(const VEV_PRINT_SESS* session);
VEV_STATUS WINAPI VevDisablePrinting(const VEV_PRINT_SESS* session);
/** Whether the queue accepts jobs: 1 or 0. */
VEV_STATUS WINAPI VevGetQueuingState(const VEV_PRINT_SESS* session, uint16_t* queuing);
VEV_STATUS WINAPI VevEnableQueuing(const VEV_PRINT_SESS* session);
VEV_STATUS WINAPI VevDisableQueuing(const VEV_PRINT_SESS* session);

/*
 * Settings. A change reads all of them and writes all back, so it can undo one that somebody else makes at the same
 * moment. A null pointer reads nothing or changes nothing.
 */

/** How many jobs the queue holds. */
VEV_STATUS WINAPI VevGetMaxPrintJobs(const VEV_PRINT_SESS* session, uint32_t* jobs);
VEV_STATUS WINAPI VevSetMaxPrintJobs(const VEV_PRINT_SESS* session, const uint32_t* jobs);
/** How large a job may be. */
VEV_STATUS WINAPI VevGetMaxPrintJobSize(const VEV_PRINT_SESS* session, uint32_t* size);
VEV_STATUS WINAPI VevSetMaxPrintJobSize(const VEV_PRINT_SESS* session, const uint32_t* size);

/** The slots of a list of names. An empty slot ends a shorter list. */
#define VEV_PRINT_QUEUE_NAMES 5

/** Who may manage the queue's jobs. */
VEV_STATUS WINAPI VevGetQueueOperators(const VEV_PRINT_SESS* session, char names[][VEV_NAME_SIZE]);
VEV_STATUS WINAPI VevSetQueueOperators(const VEV_PRINT_SESS* session, const char names[][VEV_NAME_SIZE]);
/** Who may print. */
VEV_STATUS WINAPI VevGetQueueUsers(const VEV_PRINT_SESS* session, char names[][VEV_NAME_SIZE]);
VEV_STATUS WINAPI VevSetQueueUsers(const VEV_PRINT_SESS* session, const char names[][VEV_NAME_SIZE]);

typedef struct VEV_PAPER_FORMAT {
    char name[64]; /**< Latin-1; a name of more than 31 characters is refused */
    uint16_t lines;
    uint16_t width;
} VEV_PAPER_FORMAT;
VEV_ASSERT_SIZE(VEV_PAPER_FORMAT, 68);

#define VEV_PAPER_FORMAT_PAGE 16

/** The next page of the paper formats' names. `position` is 0 at first and again after the last page. */
VEV_STATUS WINAPI VevGetPaperFormats(const VEV_PRINT_SESS* session, uint32_t* position,
                                     char names[VEV_PAPER_FORMAT_PAGE][64], uint32_t* count);
/** The same with their dimensions. */
VEV_STATUS WINAPI VevGetPaperFormatsEx(const VEV_PRINT_SESS* session, uint32_t* position,
                                       VEV_PAPER_FORMAT formats[VEV_PAPER_FORMAT_PAGE], uint32_t* count);
/** Each finds the format by its name. */
VEV_STATUS WINAPI VevAddPaperFormat(const VEV_PRINT_SESS* session, const VEV_PAPER_FORMAT* format);
VEV_STATUS WINAPI VevChangePaperFormat(const VEV_PRINT_SESS* session, const VEV_PAPER_FORMAT* format);
VEV_STATUS WINAPI VevDeletePaperFormat(const VEV_PRINT_SESS* session, const VEV_PAPER_FORMAT* format);

typedef struct VEV_PRINT_DEST_ENTRY {
    char name[64];
    uint32_t opaque;
    char text[128];
    char paperFormat[64];
} VEV_PRINT_DEST_ENTRY;
VEV_ASSERT_SIZE(VEV_PRINT_DEST_ENTRY, 260);

typedef struct VEV_PRINT_DEST_INFO {
    char name[64];
    char paperFormat[64];
    uint32_t settings[13]; /**< the service's to interpret; 16 bits of each travel */
    char shortText[32];
    char text[128];
} VEV_PRINT_DEST_INFO;
VEV_ASSERT_SIZE(VEV_PRINT_DEST_INFO, 340);

/** No page of destinations or filters is longer than this. */
#define VEV_PRINT_LIST_PAGE 64

/** The next page of the queue's printers. `cursor` is 0 at first and again after the last page. */
VEV_STATUS WINAPI VevGetPrintDestList(const VEV_PRINT_SESS* session, uint16_t* cursor,
                                      VEV_PRINT_DEST_ENTRY entries[VEV_PRINT_LIST_PAGE], uint32_t* count);
/** A destination, the whole length of its data, and as much of the data as fits. The last two may be null. */
VEV_STATUS WINAPI VevGetPrintDestInfo(const VEV_PRINT_SESS* session, const char* name, uint32_t dataSize,
                                      VEV_PRINT_DEST_INFO* info, uint32_t* dataLength, void* data);
/** Replaces a destination's description and data. */
VEV_STATUS WINAPI VevSetPrintDestInfo(const VEV_PRINT_SESS* session, const VEV_PRINT_DEST_INFO* info,
                                      uint32_t dataLength, const void* data);
/** Removes a destination. */
VEV_STATUS WINAPI VevDeletePrintDest(const VEV_PRINT_SESS* session, const char* name);

typedef struct VEV_PRINT_FILTER {
    uint16_t kind;
    char name[32];
    uint16_t padding;
    uint32_t opaque[2]; /**< only read */
    char shortText[64]; /**< 31 characters travel */
    char text[64];
} VEV_PRINT_FILTER;
VEV_ASSERT_SIZE(VEV_PRINT_FILTER, 172);

/** The next page of filters, the programs through which the service can pass jobs. */
VEV_STATUS WINAPI VevGetPrintFilters(const VEV_PRINT_SESS* session, uint16_t* cursor,
                                     VEV_PRINT_FILTER filters[VEV_PRINT_LIST_PAGE], uint32_t* count);
/** Sends a file to the service as a filter. After a failure the service drops what it has received. */
VEV_STATUS WINAPI VevAddPrintFilter(const VEV_PRINT_SESS* session, const VEV_PRINT_FILTER* filter, const char* path);
/** Removes the filter of this kind and name. */
VEV_STATUS WINAPI VevDeletePrintFilter(const VEV_PRINT_SESS* session, const VEV_PRINT_FILTER* filter);

VEV_END_DECLARATIONS
