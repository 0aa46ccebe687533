/*
 * Decides whether logout may run on Windows 95 and reads its switches. The first reason to refuse
 * is shown in a message box and turned into an exit code; no value lets logout go on.
 */
#include "client/programs/logout/edition.h"

#include "client/programs/common/network_files_95.h"
#include "client/programs/common/program.h"
#include "client/programs/logout/resources/resource_ids.h"
#include "client/providers/logon_window.h"
#include "client/shared/settings.h"

#include <shlwapi.h>

namespace logout {
namespace {

/// The network provider marks its hidden window so when the Windows logon has logged the user in.
bool LoginBelongsToWindows()
{
    return provider::LoginMark() == provider::kLoggedOnThroughWindows;
}

ExitCode Refuse(UINT reason, ExitCode exitCode)
{
    MessageBoxA(nullptr, programs::Text(reason).c_str(), "LOGOUT", MB_ICONERROR);
    return exitCode;
}

} // namespace

const DWORD kBusyDrivesHelpTopic = MAXDWORD;

std::optional<ExitCode> RefuseToRun()
{
    // A missing setting counts as 0 and so upholds the refusal; any other number lifts it.
    if (LoginBelongsToWindows() && !client::Settings().ReadDword("AlwaysEnableLogout").value_or(0))
        return Refuse(IDS_WINDOWS_LOGON, kDeclined);
    if (programs::RunsFromNetworkFiles())
        return Refuse(IDS_ON_NETWORK_FILES, kDone);
    return std::nullopt;
}

Options ReadOptions()
{
    // The program name is cut off first, because with other words not skipped it would end the
    // scan at once.
    return ParseSwitches(PathGetArgsA(GetCommandLineA()), /*skipOtherWords*/ false);
}

} // namespace logout
