// The program's texts, and how it gives up.
#pragma once

#include "platform/base/strings.h"
#include "setup/update/resources/resource_ids.h"

#include <windows.h>

namespace update {

/// From the system directory: the client folder's copy is replaced during the update. False when it is not there.
bool LoadResources();
HMODULE Resources();

std::string Text(UINT id);

template <typename... Value>
std::string Text(UINT id, Value... values)
{
    return base::Format(Text(id).c_str(), values...);
}

/// "CALL failed, ERROR=5."
std::string FailureOfCall(const char* call, DWORD error);

void ShowError(const std::string& text, HWND owner = nullptr);

/// Thrown to end the program with a message.
struct Failure {
    std::string text;
};

} // namespace update
