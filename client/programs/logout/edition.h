// Where the Windows NT and the Windows 95 build of logout differ.
#pragma once

#include "client/programs/logout/exit_codes.h"
#include "client/programs/logout/options.h"

#include <optional>

namespace logout {

extern const DWORD kBusyDrivesHelpTopic;

/// Tells the user when logout must not run here, and returns the exit code for that.
std::optional<ExitCode> RefuseToRun();

Options ReadOptions();

} // namespace logout
