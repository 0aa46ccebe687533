// Where the workstation variables live when the redirector does not keep them.
#pragma once

#include "lib/wire/status.h"
#include "orvex/workstation.h"

namespace api {

/// Opens the machine's shared record.
Status CreateVariableStore();
void DestroyVariableStore();

/// From now on the process does not use the redirector's variables.
void MarkServiceBackEnd();

/// Gives the calling thread variables of its own, with nobody logged in.
Status CreateTaskGlobals();
/// The thread's variables must be ones that CreateTaskGlobals made.
void FreeTaskGlobals();

template <typename T>
Status GetVariable(uint32_t id, T& value)
{
    return VevGetGlobalVar(id, &value, sizeof value);
}

template <typename T>
Status SetVariable(uint32_t id, const T& value)
{
    return VevSetGlobalVar(id, &value, sizeof value);
}

} // namespace api
