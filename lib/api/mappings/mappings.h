// What logout needs of the mappings.
#pragma once

namespace api {

/// Unprotects and unmaps every drive, even one with open files, for the user is leaving. The redirector's letters go
/// also where it refuses.
void DropAllDrives();
/// Unprotects and gives back every printer port, and lets its last document go out while the user is still logged in.
/// Then forgets how the user had documents printed.
void DropAllPrinters();

} // namespace api
