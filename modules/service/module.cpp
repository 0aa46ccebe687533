// ZelSvc administers every service that has no module of its own, and creates and deletes those of every type.
#include "modules/framework/module_description.h"
#include "modules/framework/service/resource.h"
#include "modules/service/property_sheet.h"
#include "modules/service/resource.h"
#include "modules/service/wizard/wizard.h"

namespace {

constexpr modules::TypeRecord Service(const char* category, UINT description, UINT smallImage = IDB_SERVICE_SMALL,
                                      UINT largeImage = IDB_SERVICE_LARGE)
{
    return {console::kServiceType, category, description, smallImage, largeImage};
}

constexpr modules::FurtherType kTypes[] = {
    {"ZelType01", Service("1", IDS_FIRST_TYPE + 1, IDB_DIRECTORY_SMALL, IDB_DIRECTORY_LARGE)},
    {"ZelType02", Service("5", IDS_FIRST_TYPE + 5, IDB_SERVER_SMALL, IDB_SERVER_LARGE)},
    {"ZelType03", Service("17", IDS_FIRST_TYPE + 17, IDB_LOGIN_SMALL, IDB_LOGIN_LARGE)},
    {"ZelType04", Service("16", IDS_FIRST_TYPE + 16)},
    {"ZelType05", Service("19", IDS_FIRST_TYPE + 19, IDB_MANAGEMENT_SMALL, IDB_MANAGEMENT_LARGE)},
    {"ZelType06", Service("30", IDS_FIRST_TYPE + 30)},
    {"ZelType07", Service("39", IDS_FIRST_TYPE + 39, IDB_TYPE_39_SMALL, IDB_TYPE_39_LARGE)},
    {"ZelType08", Service("38", IDS_FIRST_TYPE + 38, IDB_TYPE_38_SMALL, IDB_TYPE_38_LARGE)},
    {"ZelType09", Service("31", IDS_FIRST_TYPE + 31, IDB_TYPE_31_SMALL, IDB_TYPE_31_LARGE)},
    {"ZelType10", Service("14", IDS_FIRST_TYPE + 14)},
    {"ZelType11", Service("36", IDS_FIRST_TYPE + 36)},
    {"ZelType12", Service("41", IDS_FIRST_TYPE + 41, IDB_TYPE_41_SMALL, IDB_TYPE_41_LARGE)},
    {"ZelType13", Service("12", IDS_FIRST_TYPE + 12)},
    {"ZelType14", Service("13", IDS_FIRST_TYPE + 13)},
    {"ZelType15", Service("35", IDS_FIRST_TYPE + 35)},
    {"ZelType16", Service("8", IDS_FIRST_TYPE + 8)},
    {"ZelType17", Service("9", IDS_FIRST_TYPE + 9)},
    {"ZelType18", Service("1986", IDS_TYPE_1986)},
    {"ZelType19", Service("28", IDS_FIRST_TYPE + 28)},
    {"ZelType20", Service("43", IDS_FIRST_TYPE + 43)},
    {"ZelType21", Service("33", IDS_FIRST_TYPE + 33)},
    {"ZelType22", Service("34", IDS_FIRST_TYPE + 34)},
    {"ZelType23", Service("29", IDS_FIRST_TYPE + 29)},
    {"ZelType24", Service("42", IDS_FIRST_TYPE + 42)},
};

using CZelSvcPropSheet = modules::CSheetObject;

constexpr appfw::AutomationClass kSheetClass{
    "ZelSvcPropSheet.PropertySheet",
    {0xE8BD79BF, 0x62E8, 0x11CF, {0x80, 0x68, 0x02, 0x60, 0x8C, 0xAF, 0x07, 0x51}},
    modules::IShowProperties};
constexpr appfw::ServedClass kClasses[] = {appfw::Serve<CZelSvcPropSheet>(kSheetClass)};

} // namespace

constinit const modules::ModuleDescription modules::kModule{
    .languagePrefix = "Svc",
    .record = {console::kServiceType, "-1", IDS_DESCRIPTION, IDB_SERVICE_SMALL, IDB_SERVICE_LARGE, IDB_NEW, IDB_BROWSE},
    .furtherTypes = kTypes,
    .propertySheet = MakeSheet<service::CZelSvcPropertySheet>,
    .wizard = MakeSheet<service::CZelSvcWizard>,
    .classes = kClasses,
};
