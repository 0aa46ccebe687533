// The one seam between the product and the machine: calls that reach drivers, local ports and the few other host
// services that the lab must stand in for are bound here, by name, once per process.
#pragma once

#include "platform/base/library.h"

namespace base {

/// Under HKEY_LOCAL_MACHINE. The value names a library whose exports take the place of the system's.
constexpr char kSystemCallKey[] = "SOFTWARE\\Tolmar";
constexpr char kSystemCallValue[] = "SystemCallLibrary";

/// The loaded library from which `name` is to be bound.
HMODULE SystemCallProvider(const char* systemLibrary, const char* name);

/// Keep the result in a static. Null when the machine has no such call.
///
///     static const auto reportEvent = BindSystemCall<decltype(ReportEventA)>("advapi32.dll", "ReportEventA");
template <typename Function>
Function* BindSystemCall(const char* systemLibrary, const char* name)
{
    return FindExport<Function>(SystemCallProvider(systemLibrary, name), name);
}

} // namespace base
