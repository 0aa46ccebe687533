// The entries that the router of Windows 95 calls, but for the logon's.
#include "client/providers/network/browsing/scopes.h"
#include "client/providers/network/connections.h"
#include "client/providers/network/interface_95.h"
#include "client/providers/network/paths.h"
#include "client/providers/network/resources/resource_ids.h"

using namespace provider;

const ConnectionRules provider::kConnectionRules{.keyWithoutPrefix = false,
                                                 .portSuffix = ":",
                                                 .replacesDrives = false,
                                                 .driveRefused = WN_BAD_NETNAME,
                                                 .filesOpen = WN_NOT_CONNECTED};

namespace {

Resource ParentOf(const UncName& name)
{
    if (!name.path.empty())
        return ParentOfPath(name);
    if (name.kind != ObjectKind::Item)
        return {};
    return {.displayType = RESOURCEDISPLAYTYPE_GROUP,
            .usage = RESOURCEUSAGE_CONTAINER,
            .remote = std::string(kUncPrefix) + name.object.substr(name.object.find('@') + 1)};
}

std::string DisplayNameOf(const std::string& name, DWORD flags)
{
    // Also within a listing, where Windows would otherwise show the entry's meaningless remote name.
    if (base::EqualsNoCase(name, kSearchPatternsEntry)) {
        const std::string title = Text(IDS_SEARCH_PATTERNS);
        return title.empty() ? "Dirvale Search Patterns" : title;
    }
    return flags & WNFMT_INENUM ? name.substr(name.rfind('\\') + 1) : name;
}

} // namespace

DWORD WINAPI NPGetCaps(DWORD index)
{
    constexpr DWORD kDialogs = 8;
    constexpr DWORD kStarted = 12;
    constexpr DWORD kAuthentication = 14;
    switch (index) {
    case kDialogs:
        return 0x980; // it formats names, and tells a resource's parent and information
    case kStarted:
        return true;
    case kAuthentication:
        return 0x36; // it logs on and off, and tells the home directory and the policy
    default:
        return CommonCapability(index);
    }
}

DWORD WINAPI NPDeviceMode(HWND)
{
    return WN_SUCCESS;
}

DWORD WINAPI NPAddConnection(NETRESOURCEA* resource, char* password, char* user)
{
    return Entry([&] { return AddConnection(TakeResource(resource), {user, password}); });
}

DWORD WINAPI NPCancelConnection(char* name, BOOL)
{
    return Entry([&] { return CancelConnection(TakeText(name), false); });
}

DWORD WINAPI NPGetConnection(char* local, char* remote, DWORD* size)
{
    return Entry([&] { return GetConnection(local, remote, size); });
}

DWORD WINAPI NPGetUser(char* name, char* user, DWORD* size)
{
    return Entry([&] { return GetUser(name, user, size); });
}

DWORD WINAPI NPOpenEnum(DWORD scope, DWORD type, DWORD, NETRESOURCEA* container, HANDLE* handle)
{
    return Entry(
        [&] { return OpenEnumeration(handle, std::bind_front(OpenScope, scope, type, TakeResource(container))); });
}

DWORD WINAPI NPEnumResource(HANDLE handle, DWORD* count, void* buffer, DWORD* size)
{
    return Entry([&] { return ReadEnumeration<NETRESOURCEA>(handle, count, buffer, size); });
}

DWORD WINAPI NPCloseEnum(HANDLE handle)
{
    return Entry([&] { return CloseEnumeration(handle); });
}

DWORD WINAPI NPGetResourceInformation(NETRESOURCEA* resource, void* buffer, DWORD* size, char** systemPart)
{
    return Entry([&] { return GetResourceInformation(resource, buffer, size, systemPart); });
}

DWORD WINAPI NPGetResourceParent(NETRESOURCEA* resource, void* buffer, DWORD* size)
{
    return Entry([&]() -> DWORD {
        const UncName name = ParseUncName(TakeResource(resource).remote);
        return name.error == UncError::None ? GiveResource<NETRESOURCEA>(ParentOf(name), buffer, size) : WN_BAD_NETNAME;
    });
}

DWORD WINAPI NPFormatNetworkName(char* name, char* formatted, DWORD* size, DWORD flags, DWORD)
{
    return Entry([&] { return GiveText(DisplayNameOf(TakeText(name), flags), formatted, size); });
}
