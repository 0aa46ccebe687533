// What all items of a document share. It outlives them.
#pragma once

#include "console/items/module_commands.h"
#include "console/items/tools.h"
#include "console/reading/enumerations.h"
#include "console/types/installed_types.h"
#include "console/types/type_images.h"

namespace console {

struct Surroundings {
    ToolPaths tools = ToolPaths::Installed();
    CTypeList types = LoadInstalledTypes();
    TypeImages images{types};
    Enumerations enumerations;
    ModuleCommands commands;
};

} // namespace console
