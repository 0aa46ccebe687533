#include "client/support/common/resource_folder.h"
#include "orvex/client_common.h"
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/strings.h"
#include "platform/base/system_call.h"

BOOL WINAPI OrvexHelp(HWND owner, const char* helpFile, UINT command, DWORD data)
{
    return base::Guarded(FALSE, [&] {
        static const auto winHelp = base::BindSystemCall<decltype(WinHelpA)>("user32.dll", "WinHelpA");
        return winHelp(owner, base::JoinPath(common::ResourceFolder(), base::OrEmpty(helpFile)).c_str(), command, data);
    });
}

BOOL WINAPI OrvexHelpContext(HWND owner, const char* helpFile, DWORD contextId)
{
    return OrvexHelp(owner, helpFile, HELP_CONTEXT, contextId);
}

BOOL WINAPI OrvexHelpQuit(HWND owner, const char* helpFile)
{
    return OrvexHelp(owner, helpFile, HELP_QUIT, 0);
}
