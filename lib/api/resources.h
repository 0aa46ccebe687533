// ORXAPIR, the library with the toolkit's translated texts and dialogs.
#pragma once

#include "lib/api/resources/resource.h"
#include "platform/base/library.h"

namespace api {

/// Tells the user when the library is nowhere to be found.
bool LoadResources();
void FreeResources();

HMODULE ResourceModule();
std::string ResourceText(UINT id);

} // namespace api
