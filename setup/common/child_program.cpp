#include "setup/common/child_program.h"

#include "platform/base/files.h"
#include "platform/base/process.h"
#include "setup/common/waiting.h"

namespace setup {

int RunChild(const std::string& path, std::string_view arguments, Environment environment)
{
    std::string commandLine = base::QuoteArgument(path).append(" ").append(arguments);
    // Without its backslash, a drive's root would mean that drive's current directory.
    const std::string folder = base::FolderOf(path) + '\\';
    char noVariables[2] = {};
    STARTUPINFOA startup{.cb = sizeof startup};
    PROCESS_INFORMATION started{};
    if (!CreateProcessA(path.c_str(), commandLine.data(), nullptr, nullptr, FALSE, NORMAL_PRIORITY_CLASS,
                        environment == Environment::Empty ? noVariables : nullptr, folder.c_str(), &startup, &started))
        return kNotStarted;
    const base::KernelHandle process(started.hProcess), thread(started.hThread);
    AwaitPumping(process.Get());
    return base::WaitForExit(process.Get(), 0).value_or(kNotStarted);
}

} // namespace setup
