// The system policy file of Windows 95, which the directory keeps for a user, a list or a group.
#include "client/providers/names/unc_name.h"
#include "client/providers/network/interface_95.h"
#include "client/providers/network/logon/stored_value_95.h"
#include "client/providers/network/logon/user_watch_95.h"
#include "client/providers/network/resource.h"
#include "client/shared/login_state.h"
#include "client/shared/settings.h"
#include "lib/wire/outcome.h"
#include "platform/base/files.h"
#include "platform/base/registry.h"

namespace provider {
namespace {

VEV_ATTR_ID PolicyAttribute()
{
    constexpr VEV_ATTR_ID kUsual{18, 380'100};
    const auto settings = client::Settings();
    return {settings.ReadDword("PolicyVendorNum").value_or(kUsual.vendor),
            settings.ReadDword("PolicyAttrNum").value_or(kUsual.attribute)};
}

void RecordLocation(const std::string& location)
{
    base::RegistryKey::Create(HKEY_USERS, ".Default\\SOFTWARE\\Tolmar\\Status")
        .WriteString("Win95PolicyLocation", location);
}

/// Leaves `policy` empty unless the name is a user's or a list's.
VEV_STATUS FindPolicy(DirectorySession& session, const std::string& name, std::optional<StoredValue>& policy)
{
    VEV_ASSOC_RECORD record{};
    char fullName[VEV_NAME_SIZE];
    uint16_t fullNameSize = sizeof fullName;
    uint16_t valueSize = 0;
    const VEV_STATUS status = VevGetSDvAssocRecord(session.Get(), VEV_RECORD_MAIN, name.c_str(), VEV_CLASS_ANY, &record,
                                                   fullName, &fullNameSize, nullptr, &valueSize);
    if (status == VEV_OK && (record.kind == VEV_KIND_USER || record.kind == VEV_KIND_LIST)) {
        const uint16_t objectClass = record.kind == VEV_KIND_USER ? VEV_CLASS_USER : VEV_CLASS_LIST;
        policy.emplace(session, fullName, objectClass, PolicyAttribute());
    }
    return status;
}

/// Reads the policy of an object, or else of its group, whose name `object` receives. No text when there is none.
VEV_STATUS ReadPolicy(DirectorySession& session, std::string& object, std::string& text)
{
    std::optional<StoredValue> policy;
    VEV_STATUS status = FindPolicy(session, object, policy);
    if (!policy)
        return status;
    status = policy->Read(text);
    if (status == VEV_OK && text.empty()) {
        policy->object.erase(0, policy->object.find('@') + 1);
        policy->objectClass = VEV_CLASS_GROUP;
        status = policy->Read(text);
    }
    object = policy->object;
    return status;
}

DWORD GetPolicyPath(char* path, DWORD* size)
{
    std::string source = client::LoggedInUser();
    if (source.empty() || g_isLogoutOwed())
        return WN_NOT_LOGGED_ON;
    std::optional<std::string> entry;
    // Unless all questions are answered, the policy would be another's or none.
    if (ReadProfileEntry("!WIN95POLICY", entry) != VEV_OK)
        return ERROR_UNEXP_NET_ERR;
    source = entry.value_or(source);
    if (source.empty())
        return GiveText("", path, size);
    if (const size_t separator = source.find('\\'); separator != source.npos) {
        const std::string networkPath =
            source.substr(separator).starts_with(kUncPrefix) ? source.substr(separator) : "";
        RecordLocation(networkPath);
        return GiveText(networkPath, path, size);
    }

    DirectorySession session;
    std::string text;
    const VEV_STATUS status = session ? ReadPolicy(session, source, text) : session.Status();
    if (!session || wire::IsOutage(status))
        return ERROR_UNEXP_NET_ERR;
    const std::string file = WindowsPath("TEMP\\ORVEX.POL");
    if (status || text.empty() || !base::CreateFolders(base::FolderOf(file)) || !base::WriteWholeFile(file, text))
        return GiveText("", path, size);
    RecordLocation(source);
    return GiveText(file, path, size);
}

} // namespace
} // namespace provider

DWORD WINAPI NPGetPolicyPath(char* path, DWORD* size, DWORD)
{
    return provider::Entry([&] { return provider::GetPolicyPath(path, size); });
}
