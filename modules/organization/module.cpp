// The organization module's description, and the exports that are its own.
#include "modules/framework/item_command.h"
#include "modules/framework/module_description.h"
#include "modules/objects/object_messages.h"
#include "modules/organization/organization_wizard.h"
#include "modules/organization/resource.h"

namespace organization {
namespace {

/// The automation server counts nobody as an organization's administrator: it goes with its last group.
bool DeleteOrganization(const std::string& name)
{
    dirvale::CDirvaleContainerDriver container;
    container.SetContainerName(name);
    return modules::MayAdminister(container, IDS_NOT_AN_ADMINISTRATOR) &&
           modules::ConfirmDeletion(appfw::LoadText(IDS_CONFIRM_DELETE) + name + '?') &&
           modules::EraseObject(container);
}

} // namespace
} // namespace organization

constinit const modules::ModuleDescription modules::kModule{
    .languagePrefix = "Org",
    .record = {console::kOrganizationType, "-1", IDS_TYPE_NAME, IDB_ORGANIZATION_SMALL, IDB_ORGANIZATION_LARGE,
               IDB_ORGANIZATION_NEW, IDB_ORGANIZATION_BROWSE},
    .wizard = MakeSheet<organization::COrgWizard>,
};

int __cdecl DeleteDirvaleItem(const char* name, int)
{
    return modules::RunItemCommand(name, FALSE, organization::DeleteOrganization);
}
