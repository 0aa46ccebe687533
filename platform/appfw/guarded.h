// Keeps exceptions from leaving a window procedure.
#pragma once

#include "platform/appfw/message_box.h"

#include <exception>

namespace appfw {

/// Runs `action`. When it throws, the user is told why and the result is `fallback`.
template <typename Result, typename Action>
Result ReportingFailure(Result fallback, Action&& action)
{
    try {
        return action();
    } catch (const std::bad_alloc&) {
        ShowMessage("There is not enough memory to complete the operation.", MB_ICONERROR);
    } catch (const std::exception& failure) {
        ShowMessage(failure.what(), MB_ICONERROR);
    } catch (...) {
        ShowMessage("The operation failed unexpectedly.", MB_ICONERROR);
    }
    return fallback;
}

} // namespace appfw
