// The name-space provider: WinSock's services, kept under names of the directory.
#include "client/providers/network/name_space/interface_nt.h"

#include "client/providers/network/name_space/registrations_nt.h"
#include "orvex/client_common.h"
#include "orvex/directory.h"
#include "platform/base/guarded.h"
#include "platform/base/registry.h"
#include "platform/base/trace.h"
#include "platform/base/wide_strings.h"

#include <algorithm>
#include <cstring>

namespace provider {
namespace {

constexpr int kFailed = -1;

base::RegistryKey ComputerSettings()
{
    return base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Computer");
}

std::string ComputerName()
{
    return ComputerSettings().ReadString("Name").value_or("").substr(0, VEV_NAME_SIZE - 1);
}

/// No name means this computer's.
VEV_STATUS TakeName(const wchar_t* given, std::string& name)
{
    name = given && *given ? base::Narrow(given) : ComputerSettings().ReadString("Name").value_or("");
    if (name.empty())
        return VEV_DV_BAD_NAME;
    return name.size() < VEV_NAME_SIZE ? VEV_OK : VEV_NAME_TOO_LONG;
}

/// The name in each of this computer's groups; none when it has a group already.
std::vector<std::string> Completions(const std::string& name)
{
    std::vector<std::string> names;
    if (name.find('@') == name.npos) {
        for (const std::string& group : ComputerSettings().ReadStrings("Groups").value_or(std::vector<std::string>()))
            names.push_back(name + '@' + group);
    }
    return names;
}

bool Fits(const std::string& name)
{
    return name.size() < VEV_NAME_SIZE;
}

/// Stored registrations and callers have the first word so, although a native port has it big-endian.
VEV_PORT Marked(VEV_PORT address)
{
    const uint16_t mark = VEV_SERVICE_ADDRESS_TYPE;
    std::memcpy(address.bytes, &mark, sizeof mark);
    return address;
}

/// Also becomes the last error.
DWORD ErrorFor(VEV_STATUS status, const char* label)
{
    if (status != VEV_OK && status != kListIsFull && status != kNotRegistered)
        return OrvexTranslateError(status, label);
    SetLastError(status);
    return status;
}

/// False, with the last error set, when there is no such service.
bool LookUp(const wchar_t* given, const GUID* serviceClass, bool withTexts, std::string& name, RegisteredService& found)
{
    VEV_STATUS status = TakeName(given, name);
    if (status == VEV_OK)
        status = FindService(name, serviceClass, withTexts, found);
    if (status == VEV_DV_NOT_FOUND) {
        for (const std::string& completed : Completions(name)) {
            if (Fits(completed) && (status = FindService(completed, serviceClass, withTexts, found)) == VEV_OK) {
                name = completed;
                break;
            }
        }
    }
    found.address = Marked(found.address);
    // Not by the translation's result, which is 0 for one status that is not.
    return status == VEV_OK || (ErrorFor(status, "WSOCK:GetAddressByName"), false);
}

/// The caller's buffer as an empty answer; null, with the size and the last error set, when it is too small.
template <typename Answer>
Answer* Claim(void* buffer, DWORD* size, DWORD needed = sizeof(Answer))
{
    const bool fits = buffer && *size >= needed;
    *size = needed;
    if (fits)
        return new (buffer) Answer{};
    base::Trace("buffer too small. need %d\n", static_cast<int>(needed));
    SetLastError(ERROR_INSUFFICIENT_BUFFER);
    return nullptr;
}

template <size_t N>
wchar_t* Place(wchar_t (&field)[N], std::string_view text)
{
    base::Widen(text).copy(field, N - 1);
    return field;
}

int GetAddress(const GUID* serviceClass, const wchar_t* given, void* buffer, DWORD* size)
{
    struct Answer {
        CSADDR_INFO record;
        VEV_PORT address;
    };
    std::string name;
    RegisteredService found;
    Answer* answer = LookUp(given, serviceClass, false, name, found) ? Claim<Answer>(buffer, size) : nullptr;
    if (!answer)
        return kFailed;
    answer->address = found.address;
    answer->record.RemoteAddr = {reinterpret_cast<SOCKADDR*>(&answer->address), sizeof answer->address};
    answer->record.iSocketType = SOCK_SEQPACKET;
    return 1;
}

int DescribeService(const GUID* serviceClass, const wchar_t* given, void* buffer, DWORD* size)
{
    struct Answer {
        SERVICE_INFOW record;
        GUID serviceClass;
        wchar_t name[VEV_NAME_SIZE];
        wchar_t comment[kLongestComment + 1];
        wchar_t computer[VEV_NAME_SIZE];
        SERVICE_ADDRESSES addresses;
        VEV_PORT address;
    };
    constexpr DWORD kNeeded = 896;
    static_assert(sizeof(Answer) <= kNeeded);

    Answer* answer = Claim<Answer>(buffer, size, kNeeded);
    std::string name;
    RegisteredService found;
    if (!answer || !LookUp(given, serviceClass, true, name, found))
        return kFailed;
    answer->serviceClass = serviceClass ? *serviceClass : GUID{};
    answer->address = found.address;
    answer->addresses = {1,
                         {{.dwAddressType = VEV_SERVICE_ADDRESS_TYPE,
                           .dwAddressFlags = SERVICE_ADDRESS_FLAG_RPC_CN,
                           .dwAddressLength = sizeof answer->address,
                           .lpAddress = answer->address.bytes}}};
    answer->record = {.lpServiceType = &answer->serviceClass,
                      .lpServiceName = Place(answer->name, name),
                      .lpComment = Place(answer->comment, found.comment),
                      .lpMachineName = Place(answer->computer, found.computer),
                      .lpServiceAddress = &answer->addresses};
    return 0;
}

std::optional<VEV_PORT> NativeAddress(const SERVICE_INFOW* service)
{
    const SERVICE_ADDRESSES* list = service ? service->lpServiceAddress : nullptr;
    for (const SERVICE_ADDRESS& address :
         list ? std::span(list->Addresses, list->dwAddressCount) : std::span<const SERVICE_ADDRESS>()) {
        VEV_PORT port;
        if (address.dwAddressType == VEV_SERVICE_ADDRESS_TYPE && address.dwAddressLength >= sizeof port &&
            address.lpAddress) {
            std::memcpy(&port, address.lpAddress, sizeof port);
            return Marked(port);
        }
    }
    return std::nullopt;
}

VEV_STATUS ChangeService(DWORD operation, const SERVICE_INFOW& service, const VEV_PORT& address)
{
    std::string name;
    if (const VEV_STATUS status = TakeName(service.lpServiceName, name))
        return status;
    if (const auto names = Completions(name); !names.empty() && operation != SERVICE_DELETE_TYPE) {
        const auto first = std::ranges::find_if(names, Fits);
        if (first == names.end())
            return VEV_NAME_TOO_LONG;
        name = *first;
    }
    if (operation == SERVICE_DEREGISTER || operation == SERVICE_DELETE_TYPE)
        return DeregisterService(name, service.lpServiceType);
    const std::string comment = base::Narrow(service.lpComment ? service.lpComment : L"");
    return RegisterService(name, service.lpServiceType, {address, comment, ComputerName()});
}

} // namespace
} // namespace provider

using namespace provider;

int WINAPI NPLoadNameSpaces(DWORD* version, void* buffer, DWORD* size)
{
    struct Answer {
        NameSpace nameSpace;
        NameSpaceFunctions functions;
    };
    constexpr DWORD kPriority = 256;
    Answer* answer = Claim<Answer>(buffer, size);
    if (!answer)
        return kFailed;
    if (version)
        *version = 1;
    answer->functions = {NPGetAddressByName, NPGetService, NPSetService};
    answer->nameSpace = {sizeof answer->functions / sizeof(void*), &answer->functions, VEV_NAME_SPACE, kPriority};
    return 1;
}

int WINAPI NPGetAddressByName(GUID* serviceClass, const wchar_t* name, DWORD*, DWORD, void* buffer, DWORD* size,
                              wchar_t*, DWORD*)
{
    return base::Guarded(kFailed, [&] { return GetAddress(serviceClass, name, buffer, size); });
}

int WINAPI NPGetService(GUID* serviceClass, const wchar_t* name, DWORD, void* buffer, DWORD* size)
{
    base::Trace("$NPSORX - Get service.\n");
    return base::Guarded(kFailed, [&] { return DescribeService(serviceClass, name, buffer, size); });
}

DWORD WINAPI NPSetService(DWORD operation, DWORD, DWORD, const SERVICE_INFOW* service)
{
    const auto address = NativeAddress(service);
    if (!address)
        return ERROR_INCORRECT_ADDRESS;
    if (operation < SERVICE_REGISTER || operation > SERVICE_DELETE_TYPE)
        return ERROR_INVALID_PARAMETER;
    if (operation == SERVICE_FLUSH)
        return ERROR_SUCCESS;
    return base::Guarded<DWORD>(ERROR_NOT_ENOUGH_MEMORY, [&] {
        return ErrorFor(ChangeService(operation, *service, *address), "WSOCK:SetService");
    });
}
