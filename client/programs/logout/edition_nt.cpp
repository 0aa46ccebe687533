#include "client/programs/logout/edition.h"

namespace logout {

const DWORD kBusyDrivesHelpTopic = 16;

std::optional<ExitCode> RefuseToRun()
{
    return std::nullopt;
}

Options ReadOptions()
{
    // The whole line, since login puts no program name in front of its switch.
    return ParseSwitches(GetCommandLineA(), /*skipOtherWords*/ true);
}

} // namespace logout
