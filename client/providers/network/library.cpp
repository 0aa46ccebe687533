#include "client/providers/network/library.h"

#include "client/providers/network/resources/resource_ids.h"
#include "orvex/client_common.h"
#include "orvex/client_support.h"
#include "platform/base/immortal.h"

namespace provider {
namespace {

base::Immortal<base::Library> g_resources;
base::Immortal<base::Library> g_support;

} // namespace

HMODULE Resources()
{
    return g_resources->Get();
}

HMODULE SupportLibrary()
{
    return g_support->Get();
}

std::string Text(UINT id, std::string_view value)
{
    constexpr std::string_view kPlace = "%s";
    std::string text = Resources() ? base::LoadText(Resources(), id) : "";
    if (const size_t place = text.find(kPlace); place != text.npos)
        text.replace(place, kPlace.size(), value);
    return text;
}

void ShowError(HWND owner, const std::string& text)
{
    MessageBoxA(owner, text.c_str(), Text(IDS_CAPTION).c_str(), MB_ICONERROR | MB_SETFOREGROUND);
}

DWORD CommonCapability(DWORD index)
{
    constexpr struct {
        DWORD index;
        DWORD value;
    } kCapabilities[] = {
        {1, 0x50001}, // the version of the interface
        {2, 0x40000}, // the network's type
        {3, 0x400},   // the version of the provider
        {4, 1},       // it tells the user
        {6, 7},       // it adds, cancels and tells connections
        {11, 7},      // it lists the network, the connections and the context
    };
    for (const auto& capability : kCapabilities) {
        if (capability.index == index)
            return capability.value;
    }
    return 0;
}

} // namespace provider

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void* processEnds)
{
    using namespace provider;
    if (reason == DLL_PROCESS_ATTACH) {
        g_support->Reset(LoadLibraryA(VEV_SUPPORT_LIBRARY));
        g_resources->Reset(LoadResourceLibrary("ORXNETR.DLL"));
        base::Guarded(OnAttach);
    } else if (reason == DLL_PROCESS_DETACH && !processEnds) {
        base::Guarded(OnDetach);
        g_resources->Reset();
        g_support->Reset();
    }
    return TRUE;
}
