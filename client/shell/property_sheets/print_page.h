#pragma once

#include "client/shell/property_sheets/network_object.h"
#include "client/shell/property_sheets/page.h"

namespace shell {

/// Adds the page with the settings that the Windows 95 print provider gives to a printer's jobs.
void AddPrintPage(const Sheet& sheet, const NetworkObject& printer);

} // namespace shell
