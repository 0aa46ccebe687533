#pragma once

#include "client/shell/property_sheets/page.h"

namespace shell {

/// Adds the page that says what a service is and how it does. True when it reports itself as a file service.
bool AddServicePage(const Sheet& sheet, const std::string& service);

} // namespace shell
