// The group module's description, and the exports that are its own.
#include "modules/framework/item_command.h"
#include "modules/framework/module_description.h"
#include "modules/group/group_wizard.h"
#include "modules/group/move_dialog.h"
#include "modules/group/resource.h"
#include "modules/group/sheet/group_property_sheet.h"
#include "orvex/directory.h"

namespace group {
namespace {

using CGroupPropSheet = modules::CSheetObject;

constexpr appfw::AutomationClass kSheetClass{
    "ZelGroup.GroupPropertySheet",
    {0xD43EEC05, 0x6074, 0x11CF, {0xB7, 0x8B, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}},
    modules::IShowProperties};

constexpr std::string_view kWizardMembers[] = {"AddNewGroup"};
constexpr appfw::DispatchInterface INewGrpSheet{
    {0xCAAABB80, 0x76A2, 0x11CF, {0x80, 0x68, 0x02, 0x60, 0x8C, 0xAF, 0x07, 0x51}}, kWizardMembers};
/// Scripts know it by this name, although it adds a group.
constexpr appfw::AutomationClass kWizardClass{
    "ZelGroup.AddNewUser",
    {0xCAAABB81, 0x76A2, 0x11CF, {0x80, 0x68, 0x02, 0x60, 0x8C, 0xAF, 0x07, 0x51}},
    INewGrpSheet};

/// Runs the wizard on the caller's thread.
class CNewGrpSheet : public appfw::CAutomationObject {
    const appfw::DispatchTable& Members() const override
    {
        static const appfw::DispatchTable table(INewGrpSheet,
                                                {appfw::Method("AddNewGroup", &CNewGrpSheet::AddNewGroup)});
        return table;
    }

    int16_t AddNewGroup()
    {
        CGroupWizard().Show({}, 0);
        return 0;
    }
};

constexpr appfw::ServedClass kClasses[] = {appfw::Serve<CGroupPropSheet>(kSheetClass),
                                           appfw::Serve<CNewGrpSheet>(kWizardClass)};

constexpr modules::SharedHelp kSharedHelp[] = {
    {IDC_GROUP_NAME_LABEL, IDC_GROUP_NAME}, {IDC_LENGTH_UNIT, IDC_LENGTH}, {IDC_WEEKS_UNIT, IDC_WEEKS},
    {IDC_SERVER_LABEL, IDC_SERVER},         {IDC_LINK_LABEL, IDC_LINK},
};

/// False, after a message, unless the group exists and is the caller's to administer.
bool OpenForAdministration(CGroupDoc& document, const std::string& name)
{
    document.Open(name);
    return modules::MayAdminister(document.Group(), IDS_NOT_AN_ADMINISTRATOR);
}

/// False after a message, also when the directory does not tell.
bool HoldsNoServices(dirvale::CDirvaleContainerDriver& group)
{
    const appfw::WaitCursor wait;
    group.SetMatchString("*");
    group.SetReadMemberType(dirvale::kService);
    if (!group.ReadNextMember())
        return group.ObjectErrorCode() == VEV_DV_NO_MORE || Succeeded(group);
    appfw::ShowMessage(IDS_HOLDS_SERVICES);
    return false;
}

bool DeleteGroup(const std::string& name)
{
    CGroupDoc document;
    return OpenForAdministration(document, name) &&
           modules::ConfirmDeletion(appfw::LoadText(IDS_CONFIRM_DELETE) + name + '?') &&
           HoldsNoServices(document.Group()) && modules::EraseObject(document.Group());
}

int MoveGroup(const std::string& name)
{
    CGroupDoc document;
    return OpenForAdministration(document, name) && CMoveGroupDlg(document).DoModal() == IDOK ? IDOK : IDCANCEL;
}

} // namespace
} // namespace group

constinit const modules::ModuleDescription modules::kModule{
    .languagePrefix = "Grp",
    .translations = console::Translations::Usual,
    .record = {console::kGroupType, "-1", IDS_TYPE_NAME, IDB_GROUP_SMALL, IDB_GROUP_LARGE, IDB_GROUP_NEW,
               IDB_GROUP_BROWSE},
    .propertySheet = MakeSheet<group::CGroupPropertySheet>,
    .wizard = MakeSheet<group::CGroupWizard>,
    .classes = group::kClasses,
    .sharedHelp = group::kSharedHelp,
    .tellsLoadError = false,
};

int __cdecl DeleteDirvaleItem(const char* name, int)
{
    return modules::RunItemCommand(name, FALSE, group::DeleteGroup);
}

int __cdecl MoveDirvaleGroup(const char* name, int)
{
    return modules::RunItemCommand(name, IDCANCEL, group::MoveGroup);
}
