// The one table that makes a library an administration module. The framework supplies DllMain and the exports
// ShowProperties, ShowWizard, VevRegisterDLL, DllGetClassObject, DllCanUnloadNow and DllRegisterServer from it; the
// module's .def file lists those that it offers.
#pragma once

#include "console/plugin/module_interface.h"
#include "console/plugin/settings.h"
#include "modules/framework/control_help.h"
#include "modules/framework/item_sheet.h"
#include "modules/framework/sheet_object.h"

#include <span>

namespace modules {

/// What the console is told of a kind of object. The ids are those of the module's resources.
struct TypeRecord {
    console::TypeId type;
    /// Decimal numbers with commas between them.
    const char* categories;
    UINT description;
    UINT smallImage;
    UINT largeImage;
    /// Without its button a type cannot be created, or browsed.
    UINT newButton = 0;
    UINT browseButton = 0;
};

/// A record under a key other than the module's name.
struct FurtherType {
    const char* key;
    TypeRecord record;
};

struct ModuleDescription {
    /// "User" stands for UserDEU.dll and its like. Null when there are no translations.
    const char* languagePrefix;
    console::Translations translations = console::Translations::WithChineseAndKorean;
    TypeRecord record;
    std::span<const FurtherType> furtherTypes = {};
    SheetMaker propertySheet = nullptr;
    SheetMaker wizard = nullptr;
    /// Usually one: `appfw::Serve<CSheetObject>(kSheetClass)`.
    std::span<const appfw::ServedClass> classes = {};
    std::span<const SharedHelp> sharedHelp = {};
    /// Whether it registers only after setup has recorded its path.
    bool needsPath = true;
    /// Whether the message about a missing language library has Windows' error number.
    bool tellsLoadError = true;
};

/// Each module defines it, as `constinit const modules::ModuleDescription modules::kModule{...}`.
extern const ModuleDescription kModule;

} // namespace modules
