/* What every family of the Orvex interface shares. The headers compile as C and as C++. */
#pragma once

#include <stddef.h>
#include <stdint.h>

#ifndef WINAPI
#ifdef _WIN32
#define WINAPI __stdcall
#else
#define WINAPI
#endif
#endif

/* Between these two, functions have C linkage and records are packed to one byte. */
/* clang-format off */
#ifdef __cplusplus
#define VEV_BEGIN_DECLARATIONS extern "C" { _Pragma("pack(push, 1)")
#define VEV_END_DECLARATIONS _Pragma("pack(pop)") }
#define VEV_ASSERT_SIZE(type, size) static_assert(sizeof(type) == (size), #type)
#else
#define VEV_BEGIN_DECLARATIONS _Pragma("pack(push, 1)")
#define VEV_END_DECLARATIONS _Pragma("pack(pop)")
#define VEV_ASSERT_SIZE(type, size) typedef char type##_size_check[sizeof(type) == (size) ? 1 : -1]
#endif
/* clang-format on */

VEV_BEGIN_DECLARATIONS

/** The result of nearly every function: 0 for success. VevGetErrorText words the others. */
typedef uint16_t VEV_STATUS;
#define VEV_STATUS_CODE(number) ((VEV_STATUS)(number))

/** Seconds since 1 January 1970. */
typedef int32_t VEV_TIME_T;

/** The size of a buffer for a directory name, item@group@organization, with its terminator. */
#define VEV_NAME_SIZE 64

/** Address families, which are also the kinds of socket. */
#define VEV_FAMILY_IP 2
#define VEV_FAMILY_NATIVE 3

/**
 * The address of a service or socket. It travels and is stored as these bytes; VevGetPortFields and VevSetPortFields
 * read and build it. The null port has every byte 0xFF.
 */
typedef struct VEV_PORT {
    uint8_t bytes[16];
} VEV_PORT;
VEV_ASSERT_SIZE(VEV_PORT, 16);

/** The credential that the login service gives a user. */
typedef struct VEV_NONCE {
    uint8_t origin[6]; /**< starts with the network number of the server that issued it */
    uint32_t first;    /**< 0 when nobody is logged in */
    uint32_t second;
} VEV_NONCE;
VEV_ASSERT_SIZE(VEV_NONCE, 14);

VEV_END_DECLARATIONS

/* Comes before an unnamed union, which C has only since C11. */
#ifdef __GNUC__
#define VEV_UNNAMED __extension__
#else
#define VEV_UNNAMED
#endif
