// How a module announces itself to the console.
#pragma once

#include "modules/framework/module_description.h"

namespace modules {

/// Writes the module's records below `key` of HKEY_LOCAL_MACHINE. Until setup has recorded its path there, a module
/// that needs one gets an empty key only.
void Register(const ModuleDescription& module, std::string_view key);

} // namespace modules
