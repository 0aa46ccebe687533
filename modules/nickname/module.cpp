// The nickname module's description, and the exports that are its own.
#include "modules/framework/item_command.h"
#include "modules/framework/module_description.h"
#include "modules/framework/ui_thread.h"
#include "modules/nickname/nickname_sheet.h"
#include "modules/nickname/nickname_wizard.h"
#include "modules/nickname/resource.h"
#include "modules/objects/object_messages.h"

namespace nickname {
namespace {

using CNickPropSheet = modules::CSheetObject;

constexpr appfw::AutomationClass kSheetClass{
    "ZelNick.NickPropertySheet",
    {0x10DA4C43, 0x6130, 0x11CF, {0x80, 0x68, 0x02, 0x60, 0x8C, 0xAF, 0x07, 0x51}},
    modules::IShowProperties};

constexpr appfw::ServedClass kClasses[] = {appfw::Serve<CNickPropSheet>(kSheetClass)};

bool DeleteNickname(const std::string& name)
{
    dirvale::CDirvaleNickNameDriver nickname;
    nickname.SetNickName(name);
    return modules::MayAdminister(nickname, IDS_NOT_AN_ADMINISTRATOR) &&
           modules::ConfirmDeletion(appfw::FormatText(IDS_CONFIRM_DELETE, name)) && modules::EraseObject(nickname);
}

} // namespace
} // namespace nickname

constinit const modules::ModuleDescription modules::kModule{
    .languagePrefix = "Nick",
    .translations = console::Translations::Usual,
    .record = {console::kNicknameType, "-1", IDS_TYPE_NAME, IDB_NICKNAME_SMALL, IDB_NICKNAME_LARGE, IDB_NICKNAME_NEW,
               IDB_NICKNAME_BROWSE},
    .propertySheet = MakeSheet<nickname::CNickPropertySheet>,
    .wizard = MakeSheet<nickname::CNickNameWizard>,
    .classes = nickname::kClasses,
    .tellsLoadError = false,
};

appfw::MessageThread* __cdecl ShowNicknames(const char* name, console::CDvdaClient* client)
{
    const auto makeSheet = [client] { return std::make_unique<nickname::CNickPropertySheet>(client); };
    return modules::CUIThread::Begin(makeSheet, name, nickname::kNicknamesPage);
}

int __cdecl DeleteDirvaleItem(const char* name, int)
{
    return modules::RunItemCommand(name, FALSE, nickname::DeleteNickname);
}
