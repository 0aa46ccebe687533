/* How the sockets layer of Windows NT calls a name-space provider. The toolchain declares only the records. */
#pragma once

#include <winsock2.h>

#include <nspapi.h>

#define VEV_NAME_SPACE 50
/** The type of a service address that is a VEV_PORT, and the first word of such an address. */
#define VEV_SERVICE_ADDRESS_TYPE 3

#ifdef __cplusplus
extern "C" {
#endif

/** Returns the number of addresses, or -1 with the last error set. */
int WINAPI NPGetAddressByName(GUID* serviceClass, const wchar_t* name, DWORD* protocols, DWORD resolution, void* buffer,
                              DWORD* size, wchar_t* aliases, DWORD* aliasesSize);
/** Fills a SERVICE_INFOW. Returns 0, or -1 with the last error set. */
int WINAPI NPGetService(GUID* serviceClass, const wchar_t* name, DWORD properties, void* buffer, DWORD* size);
/** Returns a Win32 error. */
DWORD WINAPI NPSetService(DWORD operation, DWORD nameSpace, DWORD properties, const SERVICE_INFOW* service);

typedef struct NameSpaceFunctions {
    __typeof__(NPGetAddressByName)* getAddressByName;
    __typeof__(NPGetService)* getService;
    __typeof__(NPSetService)* setService;
    void* none;
} NameSpaceFunctions;

typedef struct NameSpace {
    DWORD functionCount;
    const NameSpaceFunctions* functions;
    DWORD number;
    DWORD priority;
} NameSpace;

/** Fills the buffer with NameSpace records and what they point to. Returns their number, or -1. */
int WINAPI NPLoadNameSpaces(DWORD* version, void* buffer, DWORD* size);

#ifdef __cplusplus
}
#endif
