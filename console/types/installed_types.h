// The modules' records in the registry.
#pragma once

#include "console/types/type_list.h"

namespace console {

/// The console's own types, and then one for each valid record. No module's code runs.
CTypeList LoadInstalledTypes();

/// Has every module whose path is recorded write the rest of its record. Those that fail are passed over.
void RegisterInstalledModules();

} // namespace console
