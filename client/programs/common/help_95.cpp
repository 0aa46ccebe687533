#include "client/programs/common/help.h"

#include "client/shared/settings.h"
#include "platform/base/files.h"
#include "platform/base/system_call.h"

namespace programs {
namespace {

void CallHelp(HWND owner, UINT command, DWORD data)
{
    static const auto winHelp = base::BindSystemCall<decltype(WinHelpA)>("user32.dll", "WinHelpA");
    auto folder = client::ProgramFolder();
    if (!folder)
        folder = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar").ReadString("Home");
    winHelp(owner, base::JoinPath(folder.value_or(""), "help\\login.hlp").c_str(), command, data);
}

} // namespace

void ShowHelp(HWND owner, DWORD topic)
{
    CallHelp(owner, HELP_CONTEXT, topic);
}

void CloseHelp(HWND owner)
{
    CallHelp(owner, HELP_QUIT, 0);
}

} // namespace programs
