#include "console/items/tools.h"

#include "automation/client/service_driver.h"
#include "console/items/ldap_address.h"
#include "console/plugin/module_interface.h"
#include "console/plugin/settings.h"
#include "console/plugin/tool_command.h"
#include "console/resources/resource.h"
#include "orvex/orvex.h"
#include "platform/appfw/message_box.h"
#include "platform/appfw/window.h"
#include "platform/base/process.h"
#include "platform/base/registry.h"

#include <shellapi.h>

#include <algorithm>

namespace console {
namespace {

using base::RegistryKey;

constexpr char kLdapToolPathKey[] = "SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\App Paths\\quarvo.exe";
constexpr char kLdapToolSettingsKey[] = "SOFTWARE\\Tolmar Applications\\Quarvo Manager";
constexpr char kLdapToolConfiguration[] = "Network";
constexpr VEV_ATTR_ID kLdapAddressAttribute{0, 4119};
constexpr size_t kLdapAddressSize = 1024;
constexpr INT_PTR kLastShellError = 32;

/// The address is empty when the service has none.
VEV_STATUS ReadLdapAddress(const std::string& service, std::string& text)
{
    VEV_PORT port;
    VevSetPortNull(&port);
    VEV_DV_SESS session{};
    if (const VEV_STATUS status = VevStartDvSession(&port, VEV_CHARSET_LATIN1, nullptr, &session))
        return status;
    char address[kLdapAddressSize] = {};
    uint32_t type = VEV_ATTR_STRING;
    uint32_t offset = 0;
    uint32_t count = sizeof address;
    uint32_t flags = 0;
    const VEV_STATUS status = VevGetSDvAttr(&session, service.c_str(), VEV_CLASS_SERVICE, &kLdapAddressAttribute, &type,
                                            &offset, &count, address, &flags);
    VevEndDvSession(&session);
    text = base::TextIn(address);
    return status == VEV_ATTR_NOT_FOUND ? VEV_OK : status;
}

/// The program takes no arguments: it opens whatever it believes it had open last.
void PrepareLdapCfgRegParams(std::string service, const std::string& text)
{
    const auto settings = RegistryKey::Create(HKEY_CURRENT_USER, kLdapToolSettingsKey);
    if (!settings)
        return;
    settings.WriteDword("AutoLoadFiles", TRUE);
    settings.WriteString("ConfigType", kLdapToolConfiguration);

    const LdapAddress address = ParseLdapAddress(text);
    std::ranges::replace(service, '@', ',');
    const auto configuration = RegistryKey::Create(settings.Get(), kLdapToolConfiguration);
    configuration.WriteString("LdapAddressLastConfigured", address.host);
    configuration.WriteDword("LdapPortLastConfigured", address.port);
    configuration.WriteString("LdapServerLastConfigured", service);
}

} // namespace

ToolPaths ToolPaths::Installed()
{
    const auto ldapTool = RegistryKey::Open(HKEY_LOCAL_MACHINE, kLdapToolPathKey).ReadString("");
    return {.attributeEditor = InstalledText(kAttributesKey, record::kPath),
            .mailTool = InstalledText(kMailKey, record::kPath),
            .ldapTool = NormaliseProgramPath(ldapTool.value_or("")),
            .genericServiceModule = InstalledText(std::string(kModulesKey) + "ZelSvc", record::kPath)};
}

void StartTool(const std::string& path, const std::string& objectName, base::KernelHandle& process)
{
    if (process && !base::WaitForExit(process.Get(), 0))
        return;
    const std::string commandLine = ToolCommandLine(path, objectName);
    process = base::StartProcess(commandLine);
    if (!process)
        appfw::ShowMessage(appfw::SubstituteText(IDS_FAILED_TO_LOAD, commandLine));
}

void StartLdapTool(const std::string& path, const std::string& service)
{
    const appfw::WaitCursor waiting;
    dirvale::CDirvaleServiceDriver object;
    object.SetServiceName(service);
    if (!object.IsAnAdministrator()) {
        if (object.ObjectErrorCode())
            appfw::ShowMessage(object.ErrorString());
        return;
    }
    if (path.empty()) {
        appfw::ShowMessage(IDS_LDAP_TOOL_MISSING);
        return;
    }
    std::string address;
    if (const VEV_STATUS status = ReadLdapAddress(service, address)) {
        object.SetObjectErrorCode(status);
        appfw::ShowMessage(object.ErrorString());
        return;
    }
    PrepareLdapCfgRegParams(service, address);
    const auto result =
        reinterpret_cast<INT_PTR>(ShellExecuteA(nullptr, "open", path.c_str(), nullptr, nullptr, SW_SHOW));
    if (result <= kLastShellError)
        appfw::ShowMessage(appfw::FormatText(IDS_LDAP_TOOL_FAILED, result, path));
}

} // namespace console
