// What the two pages on which a name is entered have in common.
#pragma once

#include "platform/appfw/property_sheet.h"

namespace list {

/// Lets the user pick a name in the browser, and puts it into an edit.
void BrowseInto(const appfw::CPropertyPage& page, UINT edit);

} // namespace list
