// ZelFS creates file services and shows their sheets. Deleting them is left to ZelSvc.
#include "modules/fileservice/resource.h"
#include "modules/fileservice/wizard.h"
#include "modules/framework/module_description.h"

constinit const modules::ModuleDescription modules::kModule{
    .languagePrefix = nullptr,
    .record = {console::kServiceType, "2", IDS_DESCRIPTION, IDB_SMALL, IDB_LARGE, IDB_NEW},
    .propertySheet = MakeSheet<fileservice::CZelFSPropertySheet>,
    .wizard = MakeSheet<fileservice::CZelSvcWizard>,
};
