// The user module's description, and the exports that are its own.
#include "modules/framework/item_command.h"
#include "modules/framework/module_description.h"
#include "modules/user/rename_dialog.h"
#include "modules/user/resource.h"
#include "modules/user/sheet/user_property_sheet.h"
#include "modules/user/wizard/user_wizard.h"

namespace user {
namespace {

using CUserPropSheet = modules::CSheetObject;

constexpr appfw::AutomationClass kSheetClass{
    "ZelUser.UserPropertySheet",
    {0xFE1827E5, 0x60A5, 0x11CF, {0xB7, 0x8B, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}},
    modules::IShowProperties};

constexpr appfw::ServedClass kClasses[] = {appfw::Serve<CUserPropSheet>(kSheetClass)};

constexpr modules::SharedHelp kSharedHelp[] = {
    {IDC_LENGTH_UNIT, IDC_LENGTH},
    {IDC_WEEKS_UNIT, IDC_WEEKS},
    {IDC_OLD_PASSWORD_LABEL, IDC_OLD_PASSWORD},
    {IDC_NEW_PASSWORD_LABEL, IDC_NEW_PASSWORD},
    {IDC_VERIFY_PASSWORD_LABEL, IDC_VERIFY_PASSWORD},
    {IDC_WILDCARD_ITEM, IDC_WILDCARD_ORGANIZATION},
    {IDC_WILDCARD_GROUP, IDC_WILDCARD_ORGANIZATION},
    {IDC_PRIORITY_LOW, IDC_PRIORITY_NORMAL},
    {IDC_PRIORITY_HIGH, IDC_PRIORITY_NORMAL},
};

/// False, after a message, unless the user exists and is the caller's to administer.
bool OpenForAdministration(CUserDocument& document, const std::string& name)
{
    if (!document.Open(name))
        return false;
    const bool may = document.User().IsAnAdministrator();
    if (!may)
        appfw::ShowMessage(IDS_NOT_AN_ADMINISTRATOR);
    return may;
}

bool DeleteUser(const std::string& name)
{
    CUserDocument document;
    if (!OpenForAdministration(document, name))
        return false;
    if (appfw::ShowMessage(appfw::LoadText(IDS_CONFIRM_DELETE) + name + '?', MB_YESNO | MB_DEFBUTTON2) != IDYES)
        return false;
    const appfw::WaitCursor wait;
    document.User().Erase();
    return Succeeded(document.User());
}

int RenameUser(const std::string& name)
{
    CUserDocument document;
    return OpenForAdministration(document, name) && CRenameDialog(document).DoModal() == IDOK ? IDOK : IDCANCEL;
}

} // namespace
} // namespace user

constinit const modules::ModuleDescription modules::kModule{
    .languagePrefix = "User",
    .record = {console::kUserType, "0", IDS_TYPE_NAME, IDB_USER_SMALL, IDB_USER_LARGE, IDB_USER_NEW, IDB_USER_BROWSE},
    .propertySheet = MakeSheet<user::CUserPropertySheet>,
    .wizard = MakeSheet<user::CUserWizard>,
    .classes = user::kClasses,
    .sharedHelp = user::kSharedHelp,
};

int __cdecl DeleteDirvaleItem(const char* name, int)
{
    return modules::RunItemCommand(name, FALSE, user::DeleteUser);
}

int __cdecl RenameDirvaleItem(const char* name, int)
{
    return modules::RunItemCommand(name, IDCANCEL, user::RenameUser);
}
