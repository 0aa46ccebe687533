#include "platform/base/process.h"
#include "platform/base/strings.h"

namespace lab {

/// Fails with the number in the environment variable LAB_MOVE_ERROR, while it is set: as on Windows 95 with 120.
extern "C" BOOL WINAPI LabMoveFileEx(const char* source, const char* target, DWORD flags)
{
    const auto error = base::ParseUnsigned(base::ReadEnvironment("LAB_MOVE_ERROR").value_or(""));
    if (!error)
        return MoveFileExA(source, target, flags);
    SetLastError(*error);
    return FALSE;
}

} // namespace lab
