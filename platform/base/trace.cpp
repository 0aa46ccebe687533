#include "platform/base/trace.h"

#include <windows.h>

#include <cstdarg>
#include <cstdio>

namespace base {

void Trace(const char* format, ...) noexcept
{
    const DWORD error = GetLastError();
    char line[1024];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(line, sizeof line, format, arguments);
    va_end(arguments);
    OutputDebugStringA(line);
    SetLastError(error);
}

} // namespace base
