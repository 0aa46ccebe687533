#include "platform/base/process.h"

#include <lmcons.h>

namespace base {

std::string QuoteArgument(std::string_view argument)
{
    // Backslashes are special only in front of a quotation mark, the closing one included.
    std::string quoted = "\"";
    size_t backslashes = 0;
    for (const char c : argument) {
        if (c == '"')
            quoted.append(backslashes + 1, '\\');
        backslashes = c == '\\' ? backslashes + 1 : 0;
        quoted += c;
    }
    return quoted.append(backslashes, '\\') + '"';
}

KernelHandle StartProcess(std::string commandLine, int show, const char* folder)
{
    STARTUPINFOA startup{.cb = sizeof startup, .dwFlags = STARTF_USESHOWWINDOW, .wShowWindow = static_cast<WORD>(show)};
    PROCESS_INFORMATION started{};
    if (!CreateProcessA(nullptr, commandLine.data(), nullptr, nullptr, FALSE, 0, nullptr, folder, &startup, &started))
        return {};
    CloseHandle(started.hThread);
    return KernelHandle(started.hProcess);
}

std::optional<DWORD> WaitForExit(HANDLE process, DWORD milliseconds)
{
    DWORD code = 0;
    if (WaitForSingleObject(process, milliseconds) != WAIT_OBJECT_0 || !GetExitCodeProcess(process, &code))
        return std::nullopt;
    return code;
}

std::optional<std::string> ReadEnvironment(const char* name)
{
    std::string value;
    for (DWORD size = GetEnvironmentVariableA(name, nullptr, 0); size > 0;) {
        value.resize(size);
        size = GetEnvironmentVariableA(name, value.data(), size);
        if (size < value.size())
            return value.substr(0, size);
    }
    return std::nullopt;
}

std::string WindowsUserName()
{
    char name[UNLEN + 1] = {};
    DWORD size = sizeof name;
    return GetUserNameA(name, &size) ? name : "";
}

} // namespace base
