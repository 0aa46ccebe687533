// The frame of the exports that work on the caller's thread: deleting, renaming and moving.
#pragma once

#include "platform/appfw/automation/com_ptr.h"
#include "platform/appfw/guarded.h"
#include "platform/base/strings.h"

namespace modules {

/// Returns `command(name)`, which runs inside an apartment. If it throws, the user is told and `failure` is returned.
template <typename Command>
int RunItemCommand(const char* name, int failure, Command command)
{
    const appfw::OleApartment apartment;
    return appfw::ReportingFailure(failure, [&]() -> int { return command(std::string(base::OrEmpty(name))); });
}

} // namespace modules
