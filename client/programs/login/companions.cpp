#include "client/programs/login/companions.h"

#include "client/programs/login/waiting.h"
#include "platform/base/files.h"
#include "platform/base/library.h"
#include "platform/base/plain_dialog.h"
#include "platform/base/process.h"

namespace login {

std::string BesideLogin(const char* fileName)
{
    return base::JoinPath(base::FolderOf(base::ModulePath()), fileName);
}

base::KernelHandle StartCompanion(const std::string& path, std::string commandLine)
{
    // Without its backslash, a drive's root would mean that drive's current directory.
    const std::string folder = base::FolderOf(path) + '\\';
    STARTUPINFOA startup{.cb = sizeof startup};
    PROCESS_INFORMATION started{};
    if (!CreateProcessA(path.c_str(), commandLine.data(), nullptr, nullptr, FALSE,
                        NORMAL_PRIORITY_CLASS | DETACHED_PROCESS, nullptr, folder.c_str(), &startup, &started))
        return {};
    const base::KernelHandle thread(started.hThread);
    return base::KernelHandle(started.hProcess);
}

int RunCompanion(HWND owner, const std::string& path, std::string commandLine)
{
    constexpr DWORD kStep = 200;
    const base::KernelHandle process = StartCompanion(path, std::move(commandLine));
    if (!process)
        return kNotStarted;
    const DisabledWindow waiting(owner);
    while (WaitForSingleObject(process.Get(), kStep) == WAIT_TIMEOUT)
        base::PumpMessages();
    return base::WaitForExit(process.Get(), 0).value_or(kNotStarted);
}

} // namespace login
