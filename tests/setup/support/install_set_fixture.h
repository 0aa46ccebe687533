// The install set on a workstation that has no client, and a user who works its windows.
#pragma once

#include "tests/setup/support/machine_state.h"
#include "tests/support/lab_test.h"
#include "tests/support/running_program.h"

#include <set>

namespace test {

// Of the setup library's dialogs
constexpr UINT kPathField = 2301, kPathNote = 2302;

constexpr char kSetup[] = "C:\\Set\\setup.exe";
constexpr char kWelcome[] = "Welcome to ORVEX Setup";
constexpr char kComplete[] = "Setup Is Complete";

using State = std::set<std::string>;

/// Whatever setup could touch, but for what is meant to outlast a client.
State MachineState(const std::string& home);
Texts Differences(const State& one, const State& other);

RunningProgram Start(const std::string& program, const std::string& switches = "");
/// Without setup, as a caller that has written the Setup key itself.
RunningProgram StartPass(const std::string& switches);
void Restart();

/// Continues from the first window, and returns the one that asks for the path.
Window Welcome();
void ChoosePath(const Window& dialog, const std::string& home);
/// Returns the search group that was proposed. A program group takes Program Manager a quarter of a minute.
std::string AnswerSettings(bool withProgramGroup = false, bool withWindowsLogon = false);
void ExitSetup(const Window& dialog);

/// A file or folder that is somewhere else for a while.
class Moved {
public:
    explicit Moved(std::string path, const char* place = "C:\\mislaid") : m_path(std::move(path)), m_place(place)
    {
        MoveFileA(m_path.c_str(), m_place);
    }
    ~Moved() { MoveFileA(m_place, m_path.c_str()); }

private:
    std::string m_path;
    const char* m_place;
};

/// Every test leaves the workstation without a client.
class InstallSet : public LabTest {
protected:
    void ExpectFormerState() const { EXPECT_THAT(Differences(former, MachineState(home)), testing::IsEmpty()); }

    void Uninstall() const
    {
        EXPECT_EQ(Start(kSetup, "/UNINSTALL").ExitCode(), 0u);
        ExpectFormerState();
    }

    std::string home = "C:\\orvex";
    State former = MachineState(home);
};

} // namespace test
