// The calls to Windows that the lab takes down instead of making them, for tests to read. Each is one line:
//
//     event SOURCE TYPE ID STRING|STRING      the type in decimal, the id in hexadecimal
//     help PATH COMMAND DATA
//     driver DEVICE WHAT                      what the "stack" or the "redirector" was told
//     password PROVIDER USER                  the password dialog of Windows 95
//     windows-password DOMAIN\USER OLD NEW
//     restart MESSAGE                         or "shutdown"
//     run PROGRAM in FOLDER:COMMAND LINE      from labrecord.exe
#pragma once

#include <string>
#include <vector>

namespace lab {

void RecordHostCall(std::string_view line);

/// The latest calls of all processes since the lab was reset, oldest first, that start with `prefix`.
std::vector<std::string> HostCalls(std::string_view prefix = "");

} // namespace lab
