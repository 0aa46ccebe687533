// The provider interface of Windows 95, which the toolchain does not describe. Its strings are ANSI.
#pragma once

#include <windows.h>

#include <winnetwk.h>

namespace provider {

struct LogonInfo {
    char* user;
    char* password;
    DWORD userSize;
    DWORD passwordSize;
};

// The flags of NPLogon
constexpr DWORD kLogonDone = 1;
constexpr DWORD kPrimaryLogon = 2;
constexpr DWORD kMustValidate = 4;

/// The reason of NPLogoff after which there is no way back.
constexpr DWORD kLogoffCommitted = 2;

// The actions of NPChangePassword
constexpr DWORD kChangePending = 1;
constexpr DWORD kCheckOldPassword = 2;
constexpr DWORD kSetNewPassword = 3;
constexpr DWORD kChangeAbandoned = 4;

} // namespace provider

extern "C" {

DWORD WINAPI NPGetCaps(DWORD index);
DWORD WINAPI NPDeviceMode(HWND owner);
DWORD WINAPI NPAddConnection(NETRESOURCEA* resource, char* password, char* user);
DWORD WINAPI NPCancelConnection(char* name, BOOL force);
DWORD WINAPI NPGetConnection(char* local, char* remote, DWORD* size);
DWORD WINAPI NPGetUser(char* name, char* user, DWORD* size);
DWORD WINAPI NPOpenEnum(DWORD scope, DWORD type, DWORD usage, NETRESOURCEA* resource, HANDLE* handle);
DWORD WINAPI NPEnumResource(HANDLE handle, DWORD* count, void* buffer, DWORD* size);
DWORD WINAPI NPCloseEnum(HANDLE handle);
DWORD WINAPI NPGetResourceInformation(NETRESOURCEA* resource, void* buffer, DWORD* size, char** systemPart);
DWORD WINAPI NPGetResourceParent(NETRESOURCEA* resource, void* buffer, DWORD* size);
DWORD WINAPI NPFormatNetworkName(char* name, char* formatted, DWORD* size, DWORD flags, DWORD charactersPerLine);

DWORD WINAPI NPLogon(HWND owner, provider::LogonInfo* logon, provider::LogonInfo* previous, char* script,
                     DWORD scriptSize, DWORD flags);
DWORD WINAPI NPLogoff(HWND owner, provider::LogonInfo* logon, DWORD reason);
DWORD WINAPI NPChangePassword(provider::LogonInfo* wanted, provider::LogonInfo* current, DWORD action);
DWORD WINAPI NPGetHomeDirectory(char* path, DWORD* size);
DWORD WINAPI NPGetPolicyPath(char* path, DWORD* size, DWORD flags);
}
