// What the network setup of Windows NT calls to install the client as one of its components.
#include "platform/base/files.h"
#include "platform/base/guarded.h"
#include "platform/base/library.h"
#include "platform/base/trace.h"
#include "setup/common/child_program.h"

namespace {

void TraceCall(DWORD count, char** arguments, const char** result)
{
    base::Trace("[OEMINST] Parameter Count = %ld.\r\n", count);
    for (DWORD index = 0; arguments && index < count; ++index)
        base::Trace("           Parameter #%ld: %s.\r\n", index, arguments[index]);
    base::Trace("           Address of result string is %08lX.\r\n", reinterpret_cast<ULONG_PTR>(result));
}

/// False only when it could not be started: setup tells the user of anything else itself.
bool RunSetup()
{
    const std::string library = base::ModulePath(base::ThisModule());
    base::Trace("[OEMINST] Module filename is %s.\r\n", library.c_str());
    const std::string program = base::JoinPath(base::FolderOf(library), "SETUP.EXE");
    base::Trace("[OEMINST] Running %s.\r\n", program.c_str());
    const int exitCode = setup::RunChild(program, "/OEMINST");
    if (exitCode == setup::kNotStarted)
        return false;
    base::Trace("[OEMINST] Setup returned, exit code is %d.\r\n", exitCode);
    return true;
}

} // namespace

extern "C" BOOL WINAPI VevOeminst(DWORD count, char** arguments, const char** result)
{
    TraceCall(count, arguments, result);
    const bool hasRun = base::Guarded(false, RunSetup);
    if (result)
        *result = hasRun ? "Ok" : "Can't execute ORVEX installation application";
    return hasRun;
}

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*)
{
    if (reason == DLL_PROCESS_DETACH)
        base::Trace("[OEMINST] Library unload.\r\n");
    return TRUE;
}
