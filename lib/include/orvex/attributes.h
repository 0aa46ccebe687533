/*
 * The attributes of directory objects: typed values of any length. Servers before revision 53000 have none; there the
 * library keeps short strings in the object's record VEV_RECORD_ATTRIBUTES.
 */
#pragma once

#include "orvex/directory.h"

#define VEV_ATTR_GONE VEV_STATUS_CODE(1032) /**< also a value that could be neither replaced nor put back */
#define VEV_ATTR_NOT_FOUND VEV_STATUS_CODE(1055)
#define VEV_ATTR_BAD_SCAN VEV_STATUS_CODE(1060)
#define VEV_ATTR_NO_FREE_SLOT VEV_STATUS_CODE(1061)
#define VEV_ATTR_BAD_RECORD VEV_STATUS_CODE(1064)
#define VEV_ATTR_WRONG_TYPE VEV_STATUS_CODE(1065)
#define VEV_ATTR_CANNOT_KEEP VEV_STATUS_CODE(1066) /**< an old server has no room for it, or it is not a string */
#define VEV_ATTR_REFUSED VEV_STATUS_CODE(1067)
#define VEV_ATTR_BAD_OFFSET VEV_STATUS_CODE(1069)
#define VEV_ATTR_RESERVED VEV_STATUS_CODE(1081)

VEV_BEGIN_DECLARATIONS

/** Written "vendor:attribute", and ordered that way. */
typedef struct VEV_ATTR_ID {
    uint32_t vendor;
    uint32_t attribute;
} VEV_ATTR_ID;
VEV_ASSERT_SIZE(VEV_ATTR_ID, 8);

/* Value types. Counts are in elements: 32-bit words for integers, else bytes. */
#define VEV_ATTR_NONE 0
#define VEV_ATTR_BOOLEAN 1
#define VEV_ATTR_BINARY 2
#define VEV_ATTR_STRING 3 /**< one or more terminated strings, in the session's character set */
#define VEV_ATTR_INTEGER 4
#define VEV_ATTR_ASN1 5
/** Directory assistance knows further types up to this one, all of bytes. */
#define VEV_ATTR_LAST_TYPE 10

typedef struct VEV_ATTR_VALUE {
    uint16_t type;
    uint16_t count;
    void* data;
} VEV_ATTR_VALUE;
VEV_ASSERT_SIZE(VEV_ATTR_VALUE, 8);

/** In the flags after a read: the value goes on. */
#define VEV_ATTR_MORE 0x01
/** The flags of a write that replaces the old value, which is put back when the write fails; the offset must be 0. */
#define VEV_ATTR_REPLACE 1
/** The flags of a write after which the value ends. */
#define VEV_ATTR_TRUNCATE 2

typedef struct VEV_ATTR_INFO {
    uint32_t reserved;
    uint32_t type;
    uint32_t size; /**< in bytes */
    uint32_t count;
    uint32_t created; /**< the times are for VevConvRawToTime */
    uint32_t modified;
    uint32_t accessed;
    uint32_t more[11];
} VEV_ATTR_INFO;
VEV_ASSERT_SIZE(VEV_ATTR_INFO, 72);

/**
 * Reads up to `*count` elements from `*offset`. Afterwards the four numbers are the value's type, where to go on, how
 * many elements came, and VEV_ATTR_MORE or 0.
 */
VEV_STATUS WINAPI VevGetSDvAttr(VEV_DV_SESS* session, const char* name, uint16_t objectClass, const VEV_ATTR_ID* id,
                                uint32_t* type, uint32_t* offset, uint32_t* count, void* buffer, uint32_t* flags);
/** Writes `count` elements at `*offset`, which moves on; creates the attribute if need be. */
VEV_STATUS WINAPI VevSetSDvAttr(VEV_DV_SESS* session, const char* name, uint16_t objectClass, const VEV_ATTR_ID* id,
                                uint32_t type, uint32_t* offset, uint32_t count, const void* buffer, uint32_t* flags);
/** Deletes an attribute. */
VEV_STATUS WINAPI VevDeleteSDvAttr(VEV_DV_SESS* session, const char* name, uint16_t objectClass, const VEV_ATTR_ID* id);
/** An attribute's type, its size in bytes and its number of elements. */
VEV_STATUS WINAPI VevGetSDvAttrInfo(VEV_DV_SESS* session, const char* name, uint16_t objectClass, const VEV_ATTR_ID* id,
                                    uint32_t* type, uint32_t* size, uint32_t* count);
/** The same with its times and a text from the directory; VEV_DV_OLD_SERVER before revision 53000. */
VEV_STATUS WINAPI VevGetSDvAttrInfo2(VEV_DV_SESS* session, const char* name, uint16_t objectClass,
                                     const VEV_ATTR_ID* id, VEV_ATTR_INFO* info, uint32_t* textSize,
                                     char text[VEV_NAME_SIZE]);
/**
 * Lists the ids of an object's attributes from `lowest` to `highest`. `count` is the capacity of `ids` on entry and
 * their number on return. Start with the cursor 0:0 and call again until it is 0:0.
 */
VEV_STATUS WINAPI VevScanSDvAttr(VEV_DV_SESS* session, const char* name, uint16_t objectClass,
                                 const VEV_ATTR_ID* lowest, const VEV_ATTR_ID* highest, VEV_ATTR_ID* cursor,
                                 uint16_t* count, VEV_ATTR_ID* ids);

VEV_END_DECLARATIONS
