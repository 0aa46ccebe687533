// What logout and the login profiles need of the mappings.
#pragma once

#include "lib/wire/status.h"

namespace api {

/// Unprotects and unmaps every drive, even one with open files, for the user is leaving. The redirector's letters go
/// also where it refuses.
void DropAllDrives();
/// Unprotects and gives back every printer port, and lets its last document go out while the user is still logged in.
/// Then forgets how the user had documents printed.
void DropAllPrinters();

/// VevSetPrinterMapping for a queue whose name is complete.
Status ConnectPrinter(const char* port, const char* queue);

} // namespace api
