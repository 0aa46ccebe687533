// Keeps exceptions from leaving a window procedure.
#pragma once

#include "platform/appfw/message_box.h"

#include <exception>

namespace appfw {

/// Tells the user of the exception that is being handled.
void ReportCurrentException();

/// Has the program report exceptions in its own way, in place of a message box. The reporter is called while the
/// exception is being handled.
void SetExceptionReporter(void (*reporter)());

/// Runs `action`. When it throws, the user is told why and the result is `fallback`.
template <typename Result, typename Action>
Result ReportingFailure(Result fallback, Action&& action)
{
    try {
        return action();
    } catch (...) {
        ReportCurrentException();
    }
    return fallback;
}

} // namespace appfw
