#include "orvex/client_common.h"
#include "platform/base/guarded.h"
#include "platform/base/process.h"
#include "platform/base/strings.h"

namespace {

/// With its backslash, without which a drive's root would mean that drive's current directory.
std::string ProgramFolder(std::string_view path)
{
    const size_t separator = path.rfind('\\');
    return separator == std::string_view::npos ? ".\\" : std::string(path.substr(0, separator + 1));
}

} // namespace

DWORD WINAPI SpawnProgram(const char* programPath, const char* commandLine, const char* workingDirectory, BOOL hidden,
                          BOOL wait)
{
    if (!programPath)
        return ERROR_INVALID_PARAMETER;
    return base::Guarded<DWORD>(ERROR_NOT_ENOUGH_MEMORY, [&]() -> DWORD {
        const std::string folder = workingDirectory ? workingDirectory : ProgramFolder(programPath);
        std::string line(base::OrEmpty(commandLine));
        STARTUPINFOA startup{
            .cb = sizeof startup, .dwFlags = hidden ? STARTF_USESHOWWINDOW : 0u, .wShowWindow = SW_HIDE};
        PROCESS_INFORMATION started{};
        if (!CreateProcessA(programPath, commandLine ? line.data() : nullptr, nullptr, nullptr, FALSE,
                            NORMAL_PRIORITY_CLASS, nullptr, folder.c_str(), &startup, &started))
            return GetLastError();

        const base::KernelHandle process(started.hProcess);
        const base::KernelHandle thread(started.hThread);
        if (!wait)
            return ERROR_SUCCESS;
        const auto exitCode = base::WaitForExit(process.Get());
        return exitCode ? *exitCode : GetLastError();
    });
}
