// Runs the starter, with recorders in the place of the programs that it starts.
#pragma once

#include "lab/shared/host_calls.h"
#include "tests/support/running_program.h"
#include "tests/support/staged_files.h"

namespace test {

inline RunningProgram LaunchStarter(const std::string& switches = "")
{
    // Only once: those of the last run may not have ended yet.
    if (static bool placed; !std::exchange(placed, true)) {
        for (const char* program : {"POPPRINT.EXE", "POPMSG.EXE", "LOGIN.EXE"})
            PlaceRecorder(std::string("C:\\Orvex\\apps\\") + program);
    }
    return {"C:\\Orvex\\TOL.exe", "TOL " + switches};
}

/// "PROGRAM:ARGUMENTS" for each of the programs that were started in their own folder, once there are so many.
inline std::vector<std::string> StartedCompanions(size_t count)
{
    constexpr std::string_view kPrefix = "run ";
    constexpr std::string_view kFolder = " in C:\\Orvex\\apps";
    Await("the programs to start", [&] { return lab::HostCalls(kPrefix).size() >= count; });
    std::vector<std::string> starts = lab::HostCalls(kPrefix);
    for (std::string& start : starts)
        start.erase(start.find(kFolder), kFolder.size()).erase(0, kPrefix.size());
    return starts;
}

} // namespace test
