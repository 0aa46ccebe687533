// The list module's description, and the exports that are its own.
#include "modules/framework/item_command.h"
#include "modules/framework/module_description.h"
#include "modules/list/list_wizard.h"
#include "modules/list/resource.h"
#include "modules/list/sheet/list_property_sheet.h"
#include "modules/objects/rename_dialog.h"

namespace list {
namespace {

using CListPropSheet = modules::CSheetObject;
using CRenameListDlg = modules::CRenameDialogOf<dirvale::CDirvaleListDriver>;

constexpr appfw::AutomationClass kSheetClass{
    "ZelList.ListPropertiesSheet",
    {0x785E3C89, 0x6130, 0x11CF, {0xB7, 0x8B, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}},
    modules::IShowProperties};

constexpr appfw::ServedClass kClasses[] = {appfw::Serve<CListPropSheet>(kSheetClass)};

constexpr modules::SharedHelp kSharedHelp[] = {
    {IDC_ALLOW_REMARKS, IDC_ALLOW_TEMPLATES},   {IDC_ALLOW_USERS, IDC_ALLOW_TEMPLATES},
    {IDC_ALLOW_SERVICES, IDC_ALLOW_TEMPLATES},  {IDC_ALLOW_LISTS, IDC_ALLOW_TEMPLATES},
    {IDC_ALLOW_NICKNAMES, IDC_ALLOW_TEMPLATES}, {IDC_MODIFY_NONE, IDC_MODIFY_ALL},
    {IDC_MODIFY_OWN, IDC_MODIFY_ALL},
};

constexpr CRenameListDlg::Ids kRenameIds{
    .dialog = IDD_RENAME,
    .icon = IDI_LIST,
    .oldName = IDC_OLD_NAME,
    .newName = IDC_NEW_NAME,
    .invalidName = IDS_INVALID_NAME,
    .nameTaken = IDS_LIST_EXISTS,
    .notAnAdministrator = IDS_NOT_AN_ADMINISTRATOR,
};

/// False, after a message, unless the list exists and is the caller's to delete or rename.
bool OpenForRemoval(CListDoc& document, const std::string& name)
{
    if (!document.Open(name))
        return false;
    // Everybody administers a group without one.
    if (document.IsAdminList()) {
        appfw::ShowMessage(IDS_ADMIN_LIST_STAYS);
        return false;
    }
    return modules::MayAdminister(document.List(), IDS_NOT_AN_ADMINISTRATOR);
}

bool DeleteList(const std::string& name)
{
    CListDoc document;
    return OpenForRemoval(document, name) &&
           modules::ConfirmDeletion(appfw::LoadText(IDS_CONFIRM_DELETE) + document.List().ListName() + '?') &&
           modules::EraseObject(document.List());
}

int RenameList(const std::string& name)
{
    CListDoc document;
    if (!OpenForRemoval(document, name))
        return IDCANCEL;
    return CRenameListDlg(kRenameIds, document.List(), document.List().ListName()).DoModal() == IDOK ? IDOK : IDCANCEL;
}

} // namespace
} // namespace list

constinit const modules::ModuleDescription modules::kModule{
    .languagePrefix = "List",
    .translations = console::Translations::Usual,
    .record = {console::kListType, "0,100", IDS_TYPE_NAME, IDB_LIST_SMALL, IDB_LIST_LARGE, IDB_LIST_NEW,
               IDB_LIST_BROWSE},
    .propertySheet = MakeSheet<list::CListPropertySheet>,
    .wizard = MakeSheet<list::CListWizard>,
    .classes = list::kClasses,
    .sharedHelp = list::kSharedHelp,
    .tellsLoadError = false,
};

int __cdecl DeleteDirvaleItem(const char* name, int)
{
    return modules::RunItemCommand(name, FALSE, list::DeleteList);
}

int __cdecl RenameDirvaleItem(const char* name, int)
{
    return modules::RunItemCommand(name, IDCANCEL, list::RenameList);
}
