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
/// Takes the thread's variables from it, and frees them if no caller knows of them.
void FreeTaskGlobals();
/// VevGetTaskGlobalBEp for the toolkit itself, which does not keep the pointer.
VEV_TASK_GLOBALS* TaskGlobals();
/// Whether the calling thread has variables that CreateTaskGlobals made and of which no caller knows.
bool HasTaskGlobalsToItself();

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
