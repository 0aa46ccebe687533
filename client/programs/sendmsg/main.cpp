// usage: sendmsg [/PARENT:window]
//
// Sends one-line network messages to a user, to the users who match a pattern, or to the members of a list.
#include "client/programs/common/program.h"
#include "client/programs/sendmsg/send_dialog.h"
#include "orvex/messages.h"
#include "platform/base/strings.h"

namespace sendmsg {
namespace {

constexpr int kNoResources = 1;

HWND OwnerIn(std::string_view commandLine)
{
    constexpr std::string_view kParent = "/PARENT:";
    const size_t lastSwitch = commandLine.rfind('/');
    if (lastSwitch == commandLine.npos || !commandLine.substr(lastSwitch).starts_with(kParent))
        return nullptr;
    const uintptr_t handle =
        base::ParseUnsigned(base::Trim(commandLine.substr(lastSwitch + kParent.size()))).value_or(0);
    const auto owner = reinterpret_cast<HWND>(handle);
    return IsWindow(owner) ? owner : nullptr;
}

int Run()
{
    return VevIsClientRunning(0) ? SendDialog().Run(OwnerIn(GetCommandLineA())) : 0;
}

} // namespace
} // namespace sendmsg

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    return programs::RunProgram("sendmsgr.dll", sendmsg::Run, sendmsg::kNoResources);
}
