// What all entries of the provider share.
#pragma once

#include "platform/base/guarded.h"

#include <windows.h>

#include <string>

namespace spooler {

constexpr char kResourceLibrary[] = "ORXPRNR.DLL";
constexpr char kNetworkName[] = "Tolmar ORVEX Network";

/// A text of the resource library; empty without one.
std::string Text(UINT id);

/// Runs the body of an entry, which returns a Win32 error. A success leaves the caller's last error as it was.
template <typename Body>
BOOL Entry(const Body& body) noexcept
{
    const DWORD before = GetLastError();
    const DWORD error = base::Guarded<DWORD>(ERROR_NOT_ENOUGH_MEMORY, body);
    SetLastError(error ? error : before);
    return error == ERROR_SUCCESS;
}

} // namespace spooler
