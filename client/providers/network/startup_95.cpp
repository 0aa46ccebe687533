// What the provider tells the client's virtual devices when Windows loads it.
#include "client/providers/network/library.h"
#include "client/providers/network/logon/user_watch_95.h"
#include "orvex/client_common.h"
#include "orvex/devices.h"
#include "platform/base/fixed_string.h"
#include "platform/base/immortal.h"
#include "platform/base/virtual_device.h"

namespace provider {
namespace {

struct Devices {
    base::VirtualDevice stack;
    base::VirtualDevice redirector;
};

base::Immortal<Devices> g_devices;

/// A virtual device cannot read a resource library itself.
void HandOverTexts(const base::VirtualDevice& device, const char* libraryName)
{
    // Without a device no library is loaded, and the loop below does not run.
    const base::Library library(device ? LoadResourceLibrary(libraryName) : nullptr);
    for (uint32_t index = 0; library; ++index) {
        // Texts are numbered from 1 in the library but from 0 in the message, so text 1 goes out
        // as index 0. The first empty one ends the list, so the numbers must have no gap.
        const base::FixedString<120> text = base::LoadText(library.Get(), index + 1);
        if (text.empty())
            break;
        VEV_DRIVER_TEXT message{index, text.c_str()};
        base::ControlVirtualDevice(device.Get(), VEV_CONTROL_TEXT_95, &message, sizeof message, false);
    }
}

} // namespace

void OnAttach()
{
    auto& [stack, redirector] = *g_devices;
    // Registered message numbers lie between 0xC000 and 0xFFFF, so 16 bits hold them.
    uint16_t notice = RegisterWindowMessageA("OXM_SOCKETNOTIFY");
    stack = base::OpenVirtualDevice(VEV_STACK_95);
    if (stack)
        base::ControlVirtualDevice(stack.Get(), VEV_CONTROL_REQUEST_95, &notice, sizeof notice);
    redirector = base::OpenVirtualDevice(VEV_REDIRECTOR_95);
    HandOverTexts(redirector, "IFSR.DLL");
    HandOverTexts(stack, "COMMR.DLL");
    StartUserWatch();
}

void OnDetach()
{
    // The watch was started last and is stopped first, before the devices are let go.
    StopUserWatch();
    *g_devices = {};
}

} // namespace provider
