// The user module's description, and the exports that are its own.
#include "modules/framework/item_command.h"
#include "modules/framework/module_description.h"
#include "modules/objects/rename_dialog.h"
#include "modules/user/resource.h"
#include "modules/user/sheet/user_property_sheet.h"
#include "modules/user/wizard/user_wizard.h"

namespace user {
namespace {

using CUserPropSheet = modules::CSheetObject;
/// The mailbox keeps its name.
using CRenameDialog = modules::CRenameDialogOf<dirvale::CDirvaleUserDriver>;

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

constexpr CRenameDialog::Ids kRenameIds{
    .dialog = IDD_RENAME,
    .icon = IDI_USER,
    .oldName = IDC_OLD_NAME,
    .newName = IDC_NEW_NAME,
    .invalidName = IDS_INVALID_NAME,
    .nameTaken = IDS_USER_EXISTS,
    .notAnAdministrator = IDS_NOT_AN_ADMINISTRATOR,
};

/// False, after a message, unless the user exists and is the caller's to administer.
bool OpenForAdministration(CUserDocument& document, const std::string& name)
{
    return document.Open(name) && modules::MayAdminister(document.User(), IDS_NOT_AN_ADMINISTRATOR);
}

bool DeleteUser(const std::string& name)
{
    CUserDocument document;
    return OpenForAdministration(document, name) &&
           modules::ConfirmDeletion(appfw::LoadText(IDS_CONFIRM_DELETE) + document.User().UserName() + '?') &&
           modules::EraseObject(document.User());
}

int RenameUser(const std::string& name)
{
    CUserDocument document;
    if (!OpenForAdministration(document, name))
        return IDCANCEL;
    return CRenameDialog(kRenameIds, document.User(), document.User().UserName()).DoModal() == IDOK ? IDOK : IDCANCEL;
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
