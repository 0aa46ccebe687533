// The event log, help, the Windows password and restarting, which Wine cannot serve or a test could not observe.
#include "lab/shared/host_calls.h"
#include "platform/base/process.h"
#include "platform/base/strings.h"
#include "platform/base/wide_strings.h"

#include <windows.h>

#include <cstdlib>
#include <cstring>

namespace lab {

// The handle of an event source is a copy of its name.
extern "C" HANDLE WINAPI LabRegisterEventSource(const char*, const char* source)
{
    return _strdup(source);
}

extern "C" BOOL WINAPI LabDeregisterEventSource(HANDLE source)
{
    std::free(source);
    return TRUE;
}

extern "C" BOOL WINAPI LabReportEvent(HANDLE source, WORD type, WORD, DWORD id, PSID, WORD count, DWORD,
                                      const char** strings, void*)
{
    const std::string texts = base::Join(std::vector<std::string>(strings, strings + count), "|");
    RecordHostCall(base::Format("event %s %u %lX %s", static_cast<const char*>(source), type, id, texts.c_str()));
    return TRUE;
}

/// Reaches Windows too, unless the workstation is a test's.
extern "C" BOOL WINAPI LabWinHelp(HWND owner, const char* path, UINT command, ULONG_PTR data)
{
    RecordHostCall(base::Format("help %s %u %lu", path ? path : "", command, data));
    return !base::ReadEnvironment("LAB_ATTENDED") || WinHelpA(owner, path, command, data);
}

/// Fails while the environment variable LAB_REFUSE_WINDOWS_PASSWORD is set.
extern "C" DWORD WINAPI LabChangeWindowsPassword(const wchar_t* domain, const wchar_t* user, const wchar_t* old,
                                                 const wchar_t* wanted)
{
    RecordHostCall(
        base::Narrow(std::wstring(L"windows-password ") + domain + L'\\' + user + L' ' + old + L' ' + wanted));
    return base::ReadEnvironment("LAB_REFUSE_WINDOWS_PASSWORD") ? ERROR_INVALID_PASSWORD : ERROR_SUCCESS;
}

extern "C" BOOL WINAPI LabInitiateSystemShutdown(char*, char* message, DWORD, BOOL, BOOL restart)
{
    RecordHostCall(base::Format("%s %s", restart ? "restart" : "shutdown", message ? message : ""));
    return TRUE;
}

extern "C" BOOL WINAPI LabExitWindows(UINT flags, DWORD)
{
    RecordHostCall(flags & EWX_REBOOT ? "restart Windows" : "shutdown Windows");
    return TRUE;
}

} // namespace lab
