// ZELDVDA administers directory-assistance services. ZelSvc creates and deletes them.
#include "modules/dvda/property_sheet.h"
#include "modules/dvda/resource.h"
#include "modules/framework/module_description.h"

namespace {

using CDvdaPropSheet = modules::CSheetObject;

// The name and the class identifier are how automation clients find the sheet, so changing either
// breaks those that already use it.
constexpr appfw::AutomationClass kSheetClass{
    "ZelDvda.DvdaPropertySheet",
    {0x6309E785, 0x6074, 0x11CF, {0x80, 0x68, 0x02, 0x60, 0x8C, 0xAF, 0x07, 0x51}},
    modules::IShowProperties};
constexpr appfw::ServedClass kClasses[] = {appfw::Serve<CDvdaPropSheet>(kSheetClass)};

} // namespace

// With constinit the build fails unless this is a constant, so no other static initializer can see
// it half filled.
constinit const modules::ModuleDescription modules::kModule{
    .languagePrefix = "DVDA",
    .record = {console::kServiceType, "18", IDS_DESCRIPTION, IDB_DVDA_SMALL, IDB_DVDA_LARGE},
    .propertySheet = MakeSheet<dvda::CDvdaPropertySheet>,
    .classes = kClasses,
};
