// What logout needs of the mappings.
#pragma once

namespace api {

/// Unprotects and unmaps every drive. The redirector's letters go even where it refuses, for the user is leaving.
void DropAllDrives();
/// Unprotects and gives back every printer port, and lets its last document go out while the user is still logged in.
void DropAllPrinters();

} // namespace api
