// The entries through which Windows NT finds printers and ports.
#pragma once

#include <windows.h>

namespace spooler {

/// Three levels: the network, the user's search patterns, and the print services that match one.
BOOL WINAPI BrowsePrinters(DWORD flags, wchar_t* name, DWORD level, BYTE* buffer, DWORD size, DWORD* needed,
                           DWORD* returned);
BOOL WINAPI ListPorts(wchar_t* server, DWORD level, BYTE* buffer, DWORD size, DWORD* needed, DWORD* returned);

} // namespace spooler
