// The registry as a test of the console wants it.
#pragma once

#include "console/plugin/module_interface.h"
#include "console/plugin/settings.h"
#include "platform/base/registry.h"
#include "tests/console/fixture_module/resource.h"

namespace console {

constexpr char kFixtureModule[] = "C:\\Lab\\fixture_module.dll";

/// No module, and none of the user's settings.
inline void ClearSettings()
{
    RegDeleteTreeA(HKEY_CURRENT_USER, kConsoleKey);
    RegDeleteTreeA(HKEY_LOCAL_MACHINE, kModulesKey);
}

inline base::RegistryKey ModuleRecord(const std::string& name)
{
    return base::RegistryKey::Create(HKEY_LOCAL_MACHINE, kModulesKey + name);
}

/// Makes the fixture module that of a type, which it can create and browse. The name is also the description.
inline base::RegistryKey AddModule(const std::string& name, TypeId type, const char* categories = "-1")
{
    auto key = ModuleRecord(name);
    key.WriteString(record::kPath, kFixtureModule);
    key.WriteDword(record::kTypeId, type);
    key.WriteString(record::kCategories, categories);
    key.WriteString(record::kDescription, name);
    key.WriteDword(record::kCreatable, IDB_NEW);
    key.WriteDword(record::kBrowseable, IDB_BROWSE);
    return key;
}

} // namespace console
