// What logout needs of the mappings.
#pragma once

namespace api {

/// Unprotects and unmaps every drive. The redirector's letters go even where it refuses, for the user is leaving.
void DropAllDrives();
/// Unprotects and gives back every printer port.
void DropAllPrinters();

} // namespace api
