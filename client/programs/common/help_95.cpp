#include "client/programs/common/help.h"

#include "client/shared/help_folder.h"

namespace programs {

void CallHelp(HWND owner, const char* file, UINT command, DWORD data)
{
    client::CallHelpInFolder(owner, file, command, data);
}

void ShowHelp(HWND owner, DWORD topic)
{
    CallHelp(owner, "login.hlp", HELP_CONTEXT, topic);
}

void CloseHelp(HWND owner)
{
    CallHelp(owner, "login.hlp", HELP_QUIT);
}

} // namespace programs
