#include "client/programs/common/help.h"

#include "orvex/client_common.h"

namespace programs {

void CallHelp(HWND owner, const char* file, UINT command, DWORD data)
{
    OrvexHelp(owner, file, command, data);
}

void ShowHelp(HWND owner, DWORD topic)
{
    OrvexHelpContext(owner, "LOGIN.HLP>secondar", topic);
}

void CloseHelp(HWND owner)
{
    OrvexHelpQuit(owner, "LOGIN.HLP");
}

} // namespace programs
