#pragma once

#include "platform/base/process.h"
#include "tests/support/background.h"

#include <stdexcept>

namespace test {

/// A program that runs while the test works its windows. One that a failed test leaves behind is ended.
class RunningProgram {
public:
    /// `commandLine` is the whole line: nothing is put in front of it.
    RunningProgram(const std::string& path, std::string commandLine)
    {
        STARTUPINFOA startup{.cb = sizeof startup};
        PROCESS_INFORMATION started{};
        if (!CreateProcessA(path.c_str(), commandLine.data(), nullptr, nullptr, FALSE, 0, nullptr, nullptr, &startup,
                            &started))
            throw std::runtime_error("cannot start " + path);
        const base::KernelHandle thread(started.hThread);
        m_process.Reset(started.hProcess);
    }
    ~RunningProgram()
    {
        TerminateProcess(m_process.Get(), EXIT_FAILURE);
        base::WaitForExit(m_process.Get());
    }

    /// Waits for it.
    DWORD ExitCode() const
    {
        Await("the program to end", [this] { return base::WaitForExit(m_process.Get(), 0).has_value(); });
        return *base::WaitForExit(m_process.Get());
    }

private:
    base::KernelHandle m_process;
};

} // namespace test
