// The one dialog through which failures reach the user. `operation` is the id of a text that says what failed, and
// that may take one argument.
#pragma once

#include "installer/errors/exceptions.h"

#include <windows.h>

#include <string>

namespace installer {

void ReportException(HWND owner, UINT operation, const CXException& failure, const std::string& argument = "");

/// True when the user wants to go on.
bool AskException(HWND owner, UINT operation, const CXException& failure, const std::string& argument = "");

} // namespace installer
