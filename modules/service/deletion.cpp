// Deletes a service of any type: the console also comes here for those whose own module cannot.
#include "console/plugin/module_interface.h"
#include "modules/framework/item_command.h"
#include "modules/framework/service/service_doc.h"
#include "modules/service/resource.h"
#include "modules/wizard/resource.h"
#include "platform/appfw/window.h"

namespace service {
namespace {

bool UserConfirms(modules::CZelServiceDoc& document)
{
    document.GetStatus();
    const bool isKnown = document.GetResult() == VEV_OK || document.GetResult() == VEV_NO_SUCH_PORT;
    const std::string& name = document.GetServiceName();
    const std::string question = document.IsRunning()
                                     ? appfw::FormatText(IDS_CONFIRM_RUNNING, name, document.GetActiveSessions())
                                     : appfw::FormatText(isKnown ? IDS_CONFIRM_DELETE : IDS_CONFIRM_UNKNOWN, name);
    return appfw::ShowMessage(question, MB_YESNO | MB_DEFBUTTON2) == IDYES;
}

bool Delete(const std::string& name)
{
    modules::CZelServiceDoc document;
    document.SetServiceName(name);
    if (!document.IsServiceName()) {
        appfw::ShowMessage(appfw::FormatText(IDS_NOT_LOCATED_BECAUSE, document.GetErrorString()));
        return false;
    }
    if (!document.GetIsAnAdministrator()) {
        const bool isKnown = document.GetResult() == VEV_OK;
        appfw::ShowMessage(isKnown ? appfw::LoadText(IDS_NOT_GROUP_ADMINISTRATOR) : document.GetErrorString());
        return false;
    }
    if (!UserConfirms(document))
        return false;

    if (const appfw::WaitCursor wait; !document.RemoveDirvaleService(document.GetServiceName())) {
        appfw::ShowMessage(appfw::FormatText(IDS_NOT_DELETED, document.GetErrorString()));
        return false;
    }
    if (document.GetResult() == VEV_OK) {
        appfw::ShowMessage(appfw::FormatText(IDS_DELETED, document.GetServiceName()), MB_ICONINFORMATION);
    } else {
        appfw::ShowMessage(appfw::FormatText(IDS_NICKNAMES_LEFT, document.GetServiceName(), document.GetErrorString()),
                           MB_ICONEXCLAMATION);
    }
    return true;
}

} // namespace
} // namespace service

int __cdecl DeleteDirvaleItem(const char* name, int)
{
    return modules::RunItemCommand(name, FALSE, service::Delete);
}
