#include "client/shell/property_sheets/network_object.h"

#include "client/providers/names/unc_name.h"
#include "client/shell/common/server.h"
#include "client/shell/property_sheets/resources/resource_ids.h"
#include "orvex/convert.h"
#include "orvex/mappings.h"
#include "orvex/services.h"
#include "orvex/workstation.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

namespace shell {
namespace {

using Kind = NetworkObject::Kind;

/// What drive Z: is mapped to; every server has a service of that name.
constexpr char kSystemFiles[] = "Orvex Files";

std::optional<NetworkObject> FileOrDirectory(const std::string& windowsPath, std::string service, std::string path)
{
    // Windows drops a dot or a blank from the end of a name, and would find its neighbour.
    char found[MAX_PATH] = "";
    GetFullPathNameA(windowsPath.c_str(), sizeof found, found, nullptr);
    const DWORD attributes = GetFileAttributesA(windowsPath.c_str());
    if (attributes == INVALID_FILE_ATTRIBUTES || !base::EqualsNoCase(found, windowsPath))
        return std::nullopt;
    const Kind kind = attributes & FILE_ATTRIBUTE_DIRECTORY ? Kind::Directory : Kind::File;
    return NetworkObject{kind, std::move(service), std::move(path)};
}

std::optional<NetworkObject> AtNetworkPath(const std::string& path)
{
    if (path.find('@') == path.npos)
        return std::nullopt;
    provider::UncName name = provider::ParseUncName(path);
    if (name.kind != provider::ObjectKind::Item)
        return std::nullopt;
    VevConvLatin1ToAscii(name.object.data());
    if (name.path.empty())
        return NetworkObject{Kind::Service, name.object};
    return FileOrDirectory(path, name.object, name.path);
}

std::optional<NetworkObject> AsPrinter(const std::string& name)
{
    const auto key = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, PrinterKey(name));
    const bool isOurs = key.ReadString("Location") == "Tolmar ORVEX Network" ||
                        key.ReadString("Description") == Text(IDS_PRINTER_DESCRIPTION);
    const auto port = key.ReadString("Port");
    if (!isOurs || !port)
        return std::nullopt;
    // With or without the pseudo server in front, the service comes last.
    return NetworkObject{Kind::Printer, port->substr(port->rfind('\\') + 1), name};
}

std::optional<std::string> ServiceBehindDriveZ()
{
    VEV_PORT port;
    VEV_SVC_STATUS status{};
    if (VevGetDriveZPort(&port) != VEV_OK || VevGetSvcStatus(&port, "", &status) != VEV_OK)
        return std::nullopt;
    return std::string(base::TextIn(status.name));
}

std::optional<NetworkObject> OnDrive(uint32_t drive, const std::string& path)
{
    char mapped[VEV_NAME_SIZE] = "";
    char root[VEV_DRIVE_ROOT_SIZE] = "";
    if (VevGetDriveMapping(drive, mapped, root) != VEV_OK || !*mapped)
        return std::nullopt;
    VevConvPcmToAscii(mapped);
    VevConvPcmToLatin1(root);
    const auto service = base::EqualsNoCase(mapped, kSystemFiles) ? ServiceBehindDriveZ() : std::string(mapped);
    if (!service)
        return std::nullopt;

    const std::string_view rest = base::Trim(std::string_view(path).substr(2), "\\");
    std::string inside = provider::JoinUncRemainder(base::Trim(root, "\\"), rest);
    if (rest.empty())
        return NetworkObject{Kind::Root, *service, std::move(inside)};
    return FileOrDirectory(path, *service, std::move(inside));
}

} // namespace

std::optional<NetworkObject> Classify(const std::string& path)
{
    if (path.empty())
        return std::nullopt;
    if (path.starts_with(provider::kUncPrefix))
        return AtNetworkPath(path);
    const char letter = base::ToUpper(path[0]);
    const bool isOnDrive = letter >= 'A' && letter <= 'Z' && path.compare(1, 2, ":\\") == 0;
    return isOnDrive ? OnDrive(letter - 'A' + 1, path) : AsPrinter(path);
}

std::string PrinterKey(const std::string& printer)
{
    return "System\\CurrentControlSet\\control\\Print\\Printers\\" + printer;
}

} // namespace shell
