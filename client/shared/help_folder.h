// The help files in the folder "help" beside the client's programs.
#pragma once

#include "client/shared/settings.h"
#include "platform/base/files.h"
#include "platform/base/system_call.h"

namespace client {

/// WinHelp on one of them.
inline void CallHelpInFolder(HWND owner, const char* file, UINT command, ULONG_PTR data)
{
    static const auto winHelp = base::BindSystemCall<decltype(WinHelpA)>("user32.dll", "WinHelpA");
    auto folder = ProgramFolder();
    if (!folder)
        folder = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar").ReadString("Home");
    winHelp(owner, base::JoinPath(base::JoinPath(folder.value_or(""), "help"), file).c_str(), command, data);
}

} // namespace client
