// Libraries that are loaded by name, and what they hold.
#pragma once

#include "platform/base/handle.h"

#include <string>

namespace base {

using Library = Handle<HMODULE, FreeLibrary>;

/// An export as the function type that its header declares; null when the library or the export is missing.
///
///     const auto getVersion = FindExport<decltype(GetClientVersion)>(library.Get(), "GetClientVersion");
template <typename Function>
Function* FindExport(HMODULE library, const char* name)
{
    return library ? reinterpret_cast<Function*>(reinterpret_cast<void*>(GetProcAddress(library, name))) : nullptr;
}

/// The program or library into which this code is linked.
HMODULE ThisModule();

/// The full path of a loaded module; null means the program.
std::string ModulePath(HMODULE module = nullptr);

/// A text of a module's string table; empty when there is none.
std::string LoadText(HMODULE module, UINT id);

} // namespace base
