// The resource library of the user's language, from which every template and string of ORXSUP comes.
#pragma once

#include "client/support/resources/resource_ids.h"

#include <windows.h>

namespace support {

HMODULE Resources();

} // namespace support
