// ZELVT administers virtual-terminal services. ZelSvc creates and deletes them.
#include "modules/framework/module_description.h"
#include "modules/framework/service/sheet/service_sheet.h"
#include "modules/vt/config_page.h"
#include "modules/vt/resource.h"

namespace vt {
namespace {

/// It only has to exist; the module never waits on it.
const base::KernelHandle kToolkitMutex(CreateMutexA(nullptr, FALSE, "ORXCOMMORXAPIMUTEX"));

class CZelVTPropertySheet : public modules::CServiceSheetOf<CZelVTDoc> {
    void AddPages() override
    {
        AddPage(m_summary);
        AddPage(m_configuration);
        AddPage(m_users);
        AddPage(m_logs);
    }

    CZelVTConfig m_configuration{m_document};
};

} // namespace
} // namespace vt

constinit const modules::ModuleDescription modules::kModule{
    .languagePrefix = "VT",
    .translations = console::Translations::Usual,
    .record = {console::kServiceType, "10", IDS_DESCRIPTION, IDB_SMALL, IDB_LARGE},
    .propertySheet = MakeSheet<vt::CZelVTPropertySheet>,
    .needsPath = false,
    .tellsLoadError = false,
};
