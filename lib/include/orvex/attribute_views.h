/*
 * Attribute view definition (AVD) files name the directory's attributes for dialogs: a filter for each kind of object,
 * its collections, and their attributes. One file is open per process, for one thread at a time.
 */
#pragma once

#include "orvex/directory.h"

VEV_BEGIN_DECLARATIONS

#define VEV_AVD_NOT_OPEN VEV_STATUS_CODE(1201)
#define VEV_AVD_NOT_FOUND VEV_STATUS_CODE(1202)
#define VEV_AVD_BAD_MODE VEV_STATUS_CODE(1203)
#define VEV_AVD_BAD_VERSION VEV_STATUS_CODE(1204)
#define VEV_AVD_ALREADY_OPEN VEV_STATUS_CODE(1205)
#define VEV_AVD_CANNOT_OPEN VEV_STATUS_CODE(1206)
#define VEV_AVD_NOT_A_VIEW_FILE VEV_STATUS_CODE(1207)
#define VEV_AVD_READ_FAILED VEV_STATUS_CODE(1208)
#define VEV_AVD_GENERAL_MATCH VEV_STATUS_CODE(1209) /**< the record is filled, from the filter of subtype 0 */
#define VEV_AVD_BAD_ARGUMENT VEV_STATUS_CODE(1211)

#define VEV_AVD_NAME_SIZE 40
#define VEV_AVD_AUTHOR_SIZE 64
/** The filter index that stands for every collection of the file. */
#define VEV_AVD_ALL_FILTERS 0xFFFFFFFFu

typedef struct VEV_AVD_FILTER {
    char name[VEV_AVD_NAME_SIZE];
    uint32_t index;
    uint32_t type;      /**< the object's class in the directory */
    uint32_t subtype;   /**< its category; 0 for the class in general */
    uint32_t viewClass; /**< its directory-assistance category; 7 for a group */
} VEV_AVD_FILTER;
VEV_ASSERT_SIZE(VEV_AVD_FILTER, 56);

typedef struct VEV_AVD_COLLECTION {
    char name[VEV_AVD_NAME_SIZE];
    uint32_t key; /**< for VevGetAvdAttributes */
} VEV_AVD_COLLECTION;
VEV_ASSERT_SIZE(VEV_AVD_COLLECTION, 44);

typedef struct VEV_AVD_ATTR {
    char name[VEV_AVD_NAME_SIZE];
    uint32_t vendor;
    uint32_t attribute;
} VEV_AVD_ATTR;
VEV_ASSERT_SIZE(VEV_AVD_ATTR, 48);

/* Modes. Forward and backward move within the list that one of the others chose on the same record. */
#define VEV_AVD_FIRST_PAGE 1
#define VEV_AVD_LAST_PAGE 2
#define VEV_AVD_FORWARD 3
#define VEV_AVD_BACKWARD 4
#define VEV_AVD_FROM_NAME 5

/** The position that continues from the page before, in place of a percentage. */
#define VEV_AVD_CONTINUE 101

typedef struct VEV_AVD_LIST {
    uint16_t mode;
    uint16_t count;         /**< in: wanted; out: returned */
    uint16_t startPosition; /**< of the first record returned, in percent; in: where a forward page starts */
    uint16_t endPosition;   /**< of the last; in: where a backward page ends */
    char name[VEV_AVD_NAME_SIZE];
    uint32_t first; /**< the indexes of the records returned */
    uint32_t last;
    uint32_t total;
    /* The library's own */
    uint32_t recordSize;
    uint32_t recordsOffset;
    uint32_t outputSize;
    uint32_t nameOffset;
} VEV_AVD_LIST;
VEV_ASSERT_SIZE(VEV_AVD_LIST, 76);

/** Opens a file. The session must be open and gives the character set of names. The work buffer may be null. */
VEV_STATUS WINAPI VevOpenAvdFile(const VEV_DV_SESS* session, const char* path, void* workBuffer, uint32_t workSize);
/** Closes the file. */
VEV_STATUS WINAPI VevCloseAvdFile(void);
/** When the file was last changed, as a VEV_TIME_T, and by whom. */
VEV_STATUS WINAPI VevGetAvdHistory(uint32_t* time, char author[VEV_AVD_AUTHOR_SIZE]);

/** One page of the filters. */
VEV_STATUS WINAPI VevGetAvdFilters(VEV_AVD_LIST* list, VEV_AVD_FILTER* filters);
/** One page of a filter's collections. */
VEV_STATUS WINAPI VevGetAvdCollections(VEV_AVD_LIST* list, uint32_t filterIndex, VEV_AVD_COLLECTION* collections);
/** One page of a collection's attributes. */
VEV_STATUS WINAPI VevGetAvdAttributes(VEV_AVD_LIST* list, uint32_t collectionKey, VEV_AVD_ATTR* attributes);

/* Which fields of a record are the key of a look-up. Names match without regard to case and accents. */
#define VEV_AVD_BY_NAME 0
#define VEV_AVD_BY_TYPE 1
#define VEV_AVD_BY_VIEW_CLASS 2
#define VEV_AVD_BY_INDEX 3
#define VEV_AVD_BY_NUMBERS 4

/** Completes a filter that is given by name, type and subtype, view class or index. */
VEV_STATUS WINAPI VevMapAvdFilter(uint32_t way, VEV_AVD_FILTER* filter);
/** Completes an attribute of a filter's collections that is given by name or numbers. */
VEV_STATUS WINAPI VevMapAvdAttribute(uint32_t way, uint32_t filterIndex, VEV_AVD_ATTR* attribute);

VEV_END_DECLARATIONS
