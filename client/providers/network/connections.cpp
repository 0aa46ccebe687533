#include "client/providers/network/connections.h"

#include "client/providers/names/directory_session.h"
#include "client/providers/names/unc_name.h"
#include "lib/wire/outcome.h"
#include "orvex/convert.h"
#include "orvex/directory.h"
#include "orvex/mappings.h"

namespace provider {
namespace {

struct Target {
    std::string service;
    std::string root;
};

/// The root follows the option "/ROOT:", or else is the path after the service, with its leading backslash.
std::optional<Target> TargetOf(std::string_view remote)
{
    constexpr size_t kLongestRemoteName = 255;
    constexpr std::string_view kRootOption = "/ROOT:";
    if (kConnectionRules.keyWithoutPrefix || remote.starts_with(kUncPrefix))
        remote = WithoutUncKey(remote);
    if (remote.size() > kLongestRemoteName)
        return std::nullopt;

    const size_t option = base::ToUpper(remote).find(kRootOption);
    const std::string_view service = remote.substr(0, option != remote.npos ? option : remote.find('\\'));
    std::string_view root = remote.substr(service.size());
    if (option != remote.npos)
        root.remove_prefix(std::min(root.find_first_not_of(' ', kRootOption.size()), root.size()));
    // The toolkit would take an empty name as the order to remove the mapping.
    const size_t last = service.find_last_not_of(' ');
    if (last == service.npos)
        return std::nullopt;
    return Target{std::string(service.substr(0, last + 1)), std::string(root)};
}

bool LooksLikeDrive(std::string_view local)
{
    return local.size() >= 2 && local[1] == ':';
}

bool IsPrinterPort(std::string_view local)
{
    return base::StartsWithNoCase(local, "LPT");
}

std::optional<uint32_t> DriveNumber(std::string_view local)
{
    const char letter = LooksLikeDrive(local) ? base::ToUpper(local[0]) : '\0';
    return letter >= 'A' && letter <= 'Z' ? std::optional<uint32_t>(letter - 'A' + 1) : std::nullopt;
}

bool IsService(const std::string& name)
{
    return VevGetDvAssocRecord(VEV_RECORD_MAIN, name.c_str(), VEV_CLASS_SERVICE, nullptr, nullptr, nullptr, 0) ==
           VEV_OK;
}

std::optional<std::string> PathOfDrive(uint32_t drive)
{
    char service[VEV_NAME_SIZE];
    char root[VEV_DRIVE_ROOT_SIZE];
    if (VevGetDriveMapping(drive, service, root) != VEV_OK || !*service)
        return std::nullopt;
    VevConvPcmToLatin1(service);
    return MakeUncName(JoinUncRemainder(service, base::Trim(root, "\\")));
}

std::optional<std::string> QueueOfPort(const std::string& port)
{
    char queue[VEV_NAME_SIZE];
    if (VevGetPrinterMapping(port.c_str(), queue) != VEV_OK)
        return std::nullopt;
    return queue;
}

DWORD ConnectPrinter(const Resource& resource)
{
    const auto target = resource.remote.starts_with(kUncPrefix) ? TargetOf(resource.remote) : Target{resource.remote};
    if (!target)
        return WN_NO_NET_OR_BAD_PATH;
    // The printer back end takes any name.
    if (!IsService(target->service) || VevSetPrinterMapping(resource.local.c_str(), target->service.c_str()))
        return WN_BAD_NETNAME;
    return WN_SUCCESS;
}

DWORD ConnectDrive(const Resource& resource)
{
    const auto drive = DriveNumber(resource.local);
    if (!drive)
        return WN_BAD_LOCALNAME;
    if (!kConnectionRules.replacesDrives && PathOfDrive(*drive))
        return WN_ALREADY_CONNECTED;
    auto target = TargetOf(resource.remote);
    if (!target)
        return WN_NO_NET_OR_BAD_PATH;
    VevConvLatin1ToPcm(target->service.data());
    return VevSetDriveMapping(*drive, target->service.c_str(), target->root.c_str()) ? kConnectionRules.driveRefused
                                                                                     : WN_SUCCESS;
}

/// There is nothing to set up: the redirector serves every path under the UNC key.
DWORD ConnectWithoutDevice(const Resource& resource)
{
    const auto target = TargetOf(resource.remote);
    return target && base::StartsWithNoCase(resource.remote, MakeUncName(target->service)) ? WN_SUCCESS
                                                                                           : WN_BAD_NETNAME;
}

DWORD DisconnectDrive(const std::string& local, bool force)
{
    const auto drive = DriveNumber(local);
    if (!drive)
        return WN_ACCESS_DENIED;
    const VEV_STATUS status = VevDeleteDriveMapping(*drive, force);
    if (status == VEV_DRIVE_HAS_OPEN_FILES && !force)
        return kConnectionRules.filesOpen;
    return status ? WN_NOT_CONNECTED : WN_SUCCESS;
}

} // namespace

void ConnectAs::Take(const wchar_t* password)
{
    if (password)
        WideCharToMultiByte(CP_ACP, 0, password, -1, m_password.data(), m_password.kSize - 1, nullptr, nullptr);
}

DWORD ConnectAs::Check() const
{
    const std::string user = client::LoggedInUser();
    if (user.empty())
        return WN_NOT_LOGGED_ON;
    DirectorySession session;
    if (!m_user.empty()) {
        char fullName[VEV_NAME_SIZE] = "";
        uint16_t size = sizeof fullName;
        const VEV_STATUS status = VevFormatSDvName(session.Get(), m_user.c_str(), fullName, &size);
        if (wire::IsOutage(status))
            return ERROR_UNEXP_NET_ERR;
        if (status || !base::EqualsNoCase(fullName, user))
            return ERROR_SESSION_CREDENTIAL_CONFLICT;
    }
    if (m_password.empty())
        return WN_SUCCESS;
    const VEV_STATUS status = VevVerifySPassword(session.Get(), user.c_str(), m_password.c_str(), VEV_LOGIN_PASSWORD);
    if (wire::IsOutage(status))
        return ERROR_UNEXP_NET_ERR;
    return status ? WN_BAD_PASSWORD : WN_SUCCESS;
}

DWORD AddConnection(const Resource& resource, const ConnectAs& as)
{
    if (resource.remote.empty())
        return WN_NOT_LOGGED_ON;
    // Windows connects to a container before it lists it, and search patterns are containers.
    if (resource.remote.find('*') != std::string::npos)
        return WN_SUCCESS;
    if (const UncName name = ParseUncName(resource.remote);
        name.kind != ObjectKind::Item && name.error != UncError::NotUnc)
        return WN_BAD_NETNAME;
    if (as.IsGiven()) {
        // Windows offers each path to all networks, and another's server or share can have the name of an object here.
        // The password is that network's then, and must not count as a wrong one here.
        const auto target = TargetOf(resource.remote);
        if (!target || !IsService(target->service))
            return WN_BAD_NETNAME;
        if (const DWORD error = as.Check())
            return error;
    }
    if (resource.type == RESOURCETYPE_PRINT)
        return ConnectPrinter(resource);
    return resource.local.empty() ? ConnectWithoutDevice(resource) : ConnectDrive(resource);
}

DWORD CancelConnection(const std::string& local, bool force)
{
    DWORD result = WN_NOT_CONNECTED;
    if (LooksLikeDrive(local))
        result = DisconnectDrive(local, force);
    else if (IsPrinterPort(local) && VevDeletePrinterMapping(local.c_str()) == VEV_OK)
        result = WN_SUCCESS;
    SetLastError(result);
    return result;
}

std::optional<std::string> RemoteNameOf(const std::string& local)
{
    if (const auto drive = DriveNumber(local))
        return PathOfDrive(*drive);
    return IsPrinterPort(local) ? QueueOfPort(local) : std::nullopt;
}

bool IsReachable(const std::string& name)
{
    return name.starts_with(kUncPrefix) ? ParseUncName(name).error == UncError::None : RemoteNameOf(name).has_value();
}

} // namespace provider
