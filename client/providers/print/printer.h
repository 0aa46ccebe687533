// What stands behind a printer handle.
#pragma once

#include "client/providers/print/document.h"
#include "client/providers/print/library.h"

#include <memory>

namespace spooler {

struct Printer {
    /// As the spooler gave it.
    const std::string name;
    Queue& queue;
    Document document{queue};
};

/// Null when the name is not that of a queue which can be reached.
HANDLE OpenHandle(const std::string& name);
/// Null for what is not an open handle of this provider.
std::shared_ptr<Printer> FindPrinter(HANDLE handle);
void ForgetHandle(HANDLE handle);

/// Runs the body of an entry that takes a handle, with the print API locked.
template <typename Body>
BOOL PrinterEntry(HANDLE handle, const Body& body, DWORD badHandle = ERROR_INVALID_HANDLE) noexcept
{
    return Entry([&]() -> DWORD {
        const auto lock = LockPrintApi();
        const std::shared_ptr<Printer> printer = FindPrinter(handle);
        return printer ? body(*printer) : badHandle;
    });
}

/// All that the spooler learns of a status.
inline DWORD ErrorFor(VEV_STATUS status)
{
    return status == VEV_OK ? ERROR_SUCCESS : ERROR_NOT_READY;
}

} // namespace spooler
