#pragma once

#include "platform/base/files.h"
#include "tests/support/running_program.h"

namespace test {

/// What a command prints, errors included, with nobody at the keyboard.
inline std::string OutputOf(const std::string& command)
{
    RunningProgram("C:\\windows\\system32\\cmd.exe", "cmd /c " + command + " <nul >output.txt 2>&1").ExitCode();
    std::string output = base::ReadWholeFile("output.txt").value();
    std::erase(output, '\r');
    return output;
}

} // namespace test
