// POSTLOGIN: the programs that start once the profile has been read.
#include "lib/api/profile/run.h"
#include "lib/wire/session_owner.h"
#include "platform/base/process.h"
#include "platform/base/strings.h"

namespace api::profile {
namespace {

int ShowCommand(ProgramLine::Window window)
{
    switch (window) {
    case ProgramLine::Window::Minimized:
        return SW_SHOWMINNOACTIVE;
    case ProgramLine::Window::Maximized:
        return SW_SHOWMAXIMIZED;
    case ProgramLine::Window::Hidden:
        return SW_HIDE;
    default:
        return SW_SHOWNORMAL;
    }
}

/// False when the thread is asked to quit, which is left for its own message loop to see.
bool DispatchMessages()
{
    for (MSG message; PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE);) {
        if (message.message == WM_QUIT) {
            PostQuitMessage(message.wParam);
            return false;
        }
        TranslateMessage(&message);
        DispatchMessageA(&message);
    }
    return true;
}

void AwaitProgram(HANDLE process, std::optional<uint32_t> seconds)
{
    constexpr DWORD kStep = 200;
    for (uint64_t waited = 0; !seconds || waited < *seconds * 1000ull; waited += kStep) {
        if (!DispatchMessages() || WaitForSingleObject(process, kStep) != WAIT_TIMEOUT)
            return;
    }
}

void StartProgram(Run& run, const ProgramLine& line)
{
    if (line.commandLine.empty())
        return;
    run.Show(VEV_CMD_POSTLOGIN, Text(IDS_PROFILE_RUNNING), line.commandLine + ' ');
    const int show = ShowCommand(line.window);
    base::KernelHandle process = base::StartProcess(line.commandLine, show);
    if (const auto shell = base::ReadEnvironment("COMSPEC"); !process && shell)
        process = base::StartProcess(
            base::Format("%s /C %s", base::QuoteArgument(*shell).c_str(), line.commandLine.c_str()), show);
    if (process)
        AwaitProgram(process.Get(), line.waitSeconds);
}

} // namespace

Result RememberProgram(Run& run, const std::string& arguments)
{
    constexpr size_t kMostPrograms = 10;
    // Profiles are shared with other kinds of client, whose lines have options of their own.
    if (!arguments.starts_with('/'))
        run.plainProgram = arguments;
    else if (run.programs.size() < kMostPrograms && ParseProgramLine(arguments).isForThisClient)
        run.programs.push_back(arguments);
    return Result::Done;
}

void StartPrograms(Run& run, const VEV_NONCE& credential)
{
    run.programs.insert(run.programs.begin(), run.plainProgram);
    for (const std::string& line : run.programs) {
        if (wire::OwnsSessionOf(credential))
            StartProgram(run, ParseProgramLine(line));
    }
}

} // namespace api::profile
