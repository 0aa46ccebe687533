#include "lib/api/profile/run.h"

#include "lib/api/environment/user_environment.h"
#include "lib/api/login/lockout.h"
#include "lib/api/rpc/socket_cache.h"
#include "lib/api/variables/variable_store.h"
#include "orvex/mappings.h"
#include "platform/base/strings.h"

#include <cstdarg>
#include <cstdio>

namespace api::profile {
namespace {

constexpr size_t kLongestMessage = 256;

bool ServerInterprets()
{
    constexpr uint32_t kInterpretAtServer = 0x01;
    uint32_t flags = 0;
    return GetVariable(VEV_VAR_PROFILE_FLAGS, flags) == VEV_OK && (flags & kInterpretAtServer);
}

void PostProcess()
{
    uint32_t drive = VEV_DRIVE_Z;
    VevSetDriveMappingEx(&drive, "Orvex Files", "", false, VEV_MAPPING_SYSTEM_DRIVE);
    char service[VEV_NAME_SIZE];
    char root[VEV_DRIVE_ROOT_SIZE];
    if (VevGetDriveMapping(VEV_DRIVE_Z, service, root) == VEV_OK)
        SetUserEnvironmentVariable("Path", "Z:\\");
    UpdateEnvironmentChanges();
}

Status Process(Run run, const std::string& user, bool postProcess)
{
    LoginLockout lockout = TakeLoginLockout();
    if (!lockout)
        return VEV_LOCKED_OUT;
    // One status stands for either wrong state of the login.
    if (!SomebodyIsLoggedIn())
        return VEV_ALREADY_LOGGED_IN;

    (ServerInterprets() ? InterpretAtServer : InterpretLocally)(run, user);
    if (run.aborted) {
        if (!run.silent)
            run.Report(VEV_CMD_DISPLAYMSG, true, Text(IDS_PROFILE_ABORTED));
        VevPcLogout();
    } else if (postProcess) {
        PostProcess();
        VEV_NONCE credential{};
        VevGetNonce(&credential);
        // A program may stay open for hours, and the user is to be able to log out meanwhile.
        lockout.Reset();
        StartPrograms(run, credential);
    }
    FlushSocketCache();
    return run.failures > 0 ? VEV_PROFILE_FAILED : VEV_OK;
}

} // namespace

bool Run::Wants(const Command& command, const std::string& context) const
{
    return !filter || filter(command.code, NameOf(command.code), command.arguments.c_str(), context.c_str(), userData);
}

void Run::Count(Result result)
{
    if (result == Result::Failed) {
        ++failures;
        aborted |= abortOnError;
    }
}

void Run::Report(uint32_t code, bool isError, std::string_view text) const
{
    if (onMessage)
        onMessage(code, isError, std::string(text.substr(0, kLongestMessage)).c_str(), userData);
}

Result Run::Show(uint32_t code, const std::string& label, const std::string& value) const
{
    Report(code, false, base::Format("%s\t=> %s", label.c_str(), value.c_str()));
    return Result::Done;
}

Result Run::Complain(uint32_t code, const std::string& text, Result result) const
{
    if (silent)
        return result;
    if (code == kLineError)
        Report(VEV_CMD_DISPLAYMSG, true, Text(IDS_PROFILE_ERROR) + ": " + text);
    else if (code > VEV_CMD_UNKNOWN)
        Report(code, true, Text(IDS_PROFILE_UNKNOWN_COMMAND) + ": " + text);
    else
        Report(code, true, base::Format("----> %10s : ", NameOf(code)) + text);
    return result;
}

void Run::FailReading(const std::string& name, Status status)
{
    Count(Complain(VEV_CMD_USE, Text(IDS_PROFILE_NOT_READ, name.c_str(), status), Result::Failed));
}

std::string Text(UINT id, ...)
{
    const std::string format = ResourceText(id);
    char text[kLongestMessage + 1];
    va_list arguments;
    va_start(arguments, id);
    std::vsnprintf(text, sizeof text, format.c_str(), arguments);
    va_end(arguments);
    return text;
}

} // namespace api::profile

VEV_STATUS WINAPI VevProcessProfileEx(const char* user, VEV_PROFILE_MESSAGE onMessage, VEV_PROFILE_FILTER filter,
                                      void* userData, uint32_t skipMode, uint32_t postProcess)
{
    return Guarded([&] {
        return api::profile::Process({onMessage, filter, userData, skipMode != 0}, std::string(base::OrEmpty(user)),
                                     postProcess);
    });
}

VEV_STATUS WINAPI VevProcessProfile(const char* user, VEV_PROFILE_MESSAGE onMessage, void* userData, uint32_t skipMode)
{
    return VevProcessProfileEx(user, onMessage, nullptr, userData, skipMode, true);
}
