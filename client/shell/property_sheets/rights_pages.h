#pragma once

#include "client/shell/property_sheets/network_object.h"
#include "client/shell/property_sheets/page.h"

namespace shell {

/// Adds the pages that edit the access rights list of a file or directory; none when the list cannot be read.
void AddRightsPages(const Sheet& sheet, const NetworkObject& object);

} // namespace shell
