// How the sockets layer of Windows NT calls a transport's helper. Results are 0 or a WinSock error unless said.
#pragma once

#include <winsock2.h>

#include <winternl.h>

namespace socket_helper {

// The events of which a helper can be told
constexpr DWORD kNotifyBind = 0x1;
constexpr DWORD kNotifyClose = 0x80;
constexpr DWORD kNotifyConnectError = 0x100;

/// The option through which the sockets layer copies a socket's context to another socket or process.
constexpr int kInternalLevel = 0xFFFE;
constexpr int kContextOption = 1;

enum class AddressKind : DWORD {
    Normal = 0,
    Wildcard = 1,
    Broadcast = 2,
};

struct AddressInfo {
    AddressKind address;
    AddressKind endpoint;
};

} // namespace socket_helper

extern "C" {

/// Returns the number of protocols, or -1 when the buffer is too small.
int WINAPI WSHEnumProtocols(int* protocols, wchar_t* transportKey, void* buffer, DWORD* length);
int WINAPI WSHGetSockaddrType(void* address, DWORD length, socket_helper::AddressInfo* info);
int WINAPI WSHGetWildcardSockaddr(void* context, void* address, int* length);
/// Returns the size of the table, which is written only when it fits.
DWORD WINAPI WSHGetWinsockMapping(void* buffer, DWORD length);

int WINAPI WSHOpenSocket(int* family, int* type, int* protocol, UNICODE_STRING* device, void** context, DWORD* events);
int WINAPI WSHNotify(void* context, SOCKET socket, HANDLE address, HANDLE connection, DWORD event);
int WINAPI WSHGetSocketInformation(void* context, SOCKET socket, HANDLE address, HANDLE connection, int level,
                                   int option, char* value, int* length);
int WINAPI WSHSetSocketInformation(void* context, SOCKET socket, HANDLE address, HANDLE connection, int level,
                                   int option, char* value, int length);
}
