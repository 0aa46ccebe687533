// Copied under the name of a program that the product starts, this one takes its place and records the start as a host
// call. Its exit code is the number in the environment variable LAB_EXIT_CODE, or 0.
#include "lab/shared/host_calls.h"
#include "platform/base/files.h"
#include "platform/base/library.h"
#include "platform/base/process.h"
#include "platform/base/strings.h"

int main()
{
    char folder[MAX_PATH] = {};
    GetCurrentDirectoryA(sizeof folder, folder);
    lab::RecordHostCall(
        base::Format("run %s in %s:%s", base::FileNameOf(base::ModulePath()).c_str(), folder, GetCommandLineA()));
    return base::ParseUnsigned(base::ReadEnvironment("LAB_EXIT_CODE").value_or("")).value_or(0);
}
