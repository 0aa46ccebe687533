// The entries that the router of Windows NT calls, but for the logon's.
#include "client/providers/network/browsing/scopes.h"
#include "client/providers/network/connections.h"
#include "client/providers/network/interface_nt.h"
#include "client/providers/network/name_space/registrations_nt.h"
#include "client/providers/network/paths.h"
#include "orvex/dvda_dialogs.h"
#include "orvex/workstation_service.h"

using namespace provider;

const ConnectionRules provider::kConnectionRules{.keyWithoutPrefix = true,
                                                 .portSuffix = "",
                                                 .replacesDrives = true,
                                                 .driveRefused = WN_NO_NET_OR_BAD_PATH,
                                                 .filesOpen = WN_OPEN_FILES};

// This build keeps nothing between calls but its enumerations, which the router closes.
void provider::OnAttach() {}
void provider::OnDetach()
{
    EndRegistrationSession();
}

DWORD APIENTRY NPGetCaps(DWORD index)
{
    constexpr DWORD kStartPatience = 30'000;
    if (index == WNNC_DIALOG) {
        return WNNC_DLG_DEVICEMODE | WNNC_DLG_SEARCHDIALOG | WNNC_DLG_FORMATNETWORKNAME | WNNC_DLG_GETRESOURCEPARENT |
               WNNC_DLG_GETRESOURCEINFORMATION;
    }
    return index == WNNC_START ? WaitServiceStart(kStartPatience) == VEV_WS_RUNNING : CommonCapability(index);
}

DWORD APIENTRY NPAddConnection(NETRESOURCEW* resource, wchar_t* password, wchar_t* user)
{
    return Entry([&] { return AddConnection(TakeResource(resource), {user, password}); });
}

DWORD APIENTRY NPCancelConnection(wchar_t* name, BOOL force)
{
    return Entry([&] { return CancelConnection(TakeText(name), force); });
}

DWORD APIENTRY NPGetConnection(wchar_t* local, wchar_t* remote, DWORD* size)
{
    return Entry([&] { return GetConnection(local, remote, size); });
}

DWORD APIENTRY NPGetUser(wchar_t* name, wchar_t* user, DWORD* size)
{
    return Entry([&] { return GetUser(name, user, size); });
}

DWORD APIENTRY NPOpenEnum(DWORD scope, DWORD type, DWORD, NETRESOURCEW* container, HANDLE* handle)
{
    return Entry(
        [&] { return OpenEnumeration(handle, std::bind_front(OpenScope, scope, type, TakeResource(container))); });
}

DWORD APIENTRY NPEnumResource(HANDLE handle, DWORD* count, void* buffer, DWORD* size)
{
    constexpr DWORD kLeastBuffer = 200 + (sizeof kProviderName - 1) * sizeof(wchar_t);
    return Entry([&] { return ReadEnumeration<NETRESOURCEW>(handle, count, buffer, size, kLeastBuffer); });
}

DWORD APIENTRY NPCloseEnum(HANDLE handle)
{
    return Entry([&] { return CloseEnumeration(handle); });
}

DWORD APIENTRY NPGetResourceInformation(NETRESOURCEW* resource, void* buffer, DWORD* size, wchar_t** systemPart)
{
    return Entry([&] { return GetResourceInformation(resource, buffer, size, systemPart); });
}

DWORD APIENTRY NPGetResourceParent(NETRESOURCEW* resource, void* buffer, DWORD* size)
{
    return Entry([&]() -> DWORD {
        const UncName name = ParseUncName(TakeResource(resource).remote);
        if (name.error != UncError::None)
            return WN_BAD_NETNAME;
        return GiveResource<NETRESOURCEW>(name.path.empty() ? Resource() : ParentOfPath(name), buffer, size);
    });
}

DWORD APIENTRY NPFormatNetworkName(wchar_t* name, wchar_t* formatted, DWORD* size, DWORD flags, DWORD)
{
    return Entry([&] {
        std::string shown = TakeText(name);
        if (shown.starts_with(kUncPrefix))
            shown.erase(0, kUncPrefix.size());
        if (const size_t separator = shown.find('\\');
            separator != shown.npos && flags & (WNFMT_INENUM | WNFMT_ABBREVIATED))
            shown.erase(0, separator + 1);
        return GiveText(shown, formatted, size, 1);
    });
}

DWORD APIENTRY NPSearchDialog(HWND owner, NETRESOURCEW* selected, void* buffer, DWORD size, DWORD* flags)
{
    return Entry([&]() -> DWORD {
        const auto configure = base::FindExport<decltype(ConfigureDVDASearch)>(SupportLibrary(), "ConfigureDVDASearch");
        if (!configure)
            return WN_NOT_SUPPORTED;
        const bool changed = configure(owner, "Tolmar ORVEX Network Provider") > 0;
        if (flags)
            *flags = changed ? WNSRCH_REFRESH_FIRST_LEVEL : 0;
        const Resource resource = TakeResource(selected);
        DWORD characters = size / sizeof(wchar_t);
        return GiveText(resource.usage & RESOURCEUSAGE_CONNECTABLE ? resource.remote : "",
                        static_cast<wchar_t*>(buffer), &characters);
    });
}

DWORD APIENTRY NPDeviceMode(HWND)
{
    return WN_SUCCESS;
}

DWORD APIENTRY NPPropertyDialog(HWND, DWORD, DWORD, wchar_t*, DWORD)
{
    return WN_NO_NETWORK;
}

DWORD APIENTRY NPGetPropertyText(DWORD, DWORD, wchar_t*, wchar_t*, DWORD, DWORD)
{
    return WN_NO_NETWORK;
}

DWORD APIENTRY NPGetDirectoryType(wchar_t*, int*, BOOL)
{
    return WN_NOT_SUPPORTED;
}

DWORD APIENTRY NPDirectoryNotify(HWND, wchar_t*, DWORD)
{
    return WN_NOT_SUPPORTED;
}
