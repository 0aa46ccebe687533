// The little that this package needs of the Local Security Authority's interface to authentication packages.
#pragma once

#include <windows.h>
#include <winternl.h>

namespace package {

/// The start of the table of the authority's functions.
struct DispatchTable {
    void* sessionAndCredentialCalls[5];
    void*(NTAPI* allocateHeap)(ULONG size);
};

} // namespace package

extern "C" {

NTSTATUS NTAPI LsaApInitializePackage(ULONG packageId, const package::DispatchTable* authority, STRING* database,
                                      STRING* confidentiality, STRING** name);
NTSTATUS NTAPI LsaApLogonUser(void* request, int logonType, void* credentials, void* clientBase, ULONG credentialsSize,
                              void** profile, ULONG* profileSize, LUID* logonId, NTSTATUS* subStatus, int* tokenKind,
                              void** token, UNICODE_STRING** account, UNICODE_STRING** authority);
NTSTATUS NTAPI LsaApCallPackage(void* request, void* submitted, void* clientBase, ULONG submittedSize, void** returned,
                                ULONG* returnedSize, NTSTATUS* protocolStatus);
void NTAPI LsaApLogonTerminated(const LUID* logonId);
}
