// The system policy file of Windows 95, which the directory keeps for a user, a list or a group.
#include "client/providers/names/unc_name.h"
#include "client/providers/network/interface_95.h"
#include "client/providers/network/logon/stored_value_95.h"
#include "client/providers/network/resource.h"
#include "client/shared/login_state.h"
#include "client/shared/settings.h"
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

/// Nothing unless the name is a user's or a list's.
std::optional<StoredValue> PolicyOf(DirectorySession& session, const std::string& name)
{
    VEV_ASSOC_RECORD record{};
    char fullName[VEV_NAME_SIZE];
    uint16_t fullNameSize = sizeof fullName;
    uint16_t valueSize = 0;
    if (VevGetSDvAssocRecord(session.Get(), VEV_RECORD_MAIN, name.c_str(), VEV_CLASS_ANY, &record, fullName,
                             &fullNameSize, nullptr, &valueSize) != VEV_OK ||
        (record.kind != VEV_KIND_USER && record.kind != VEV_KIND_LIST))
        return std::nullopt;
    const uint16_t objectClass = record.kind == VEV_KIND_USER ? VEV_CLASS_USER : VEV_CLASS_LIST;
    return StoredValue{session, fullName, objectClass, PolicyAttribute()};
}

/// Writes the policy of an object, or else of its group, to the file. False when there is none.
bool FetchPolicy(DirectorySession& session, const std::string& name, const std::string& file)
{
    auto policy = PolicyOf(session, name);
    auto content = policy ? policy->Read() : std::nullopt;
    if (content && content->empty()) {
        policy->object.erase(0, policy->object.find('@') + 1);
        policy->objectClass = VEV_CLASS_GROUP;
        content = policy->Read();
    }
    if (!content || content->empty() || !base::CreateFolders(base::FolderOf(file)) ||
        !base::WriteWholeFile(file, *content))
        return false;
    RecordLocation(policy->object);
    return true;
}

DWORD GetPolicyPath(char* path, DWORD* size)
{
    const std::string user = client::LoggedInUser();
    if (user.empty())
        return WN_NOT_LOGGED_ON;
    const std::string source = ProfileEntry("!WIN95POLICY").value_or(user);
    if (source.empty())
        return GiveText("", path, size);
    if (const size_t separator = source.find('\\'); separator != source.npos) {
        const std::string networkPath =
            source.substr(separator).starts_with(kUncPrefix) ? source.substr(separator) : "";
        RecordLocation(networkPath);
        return GiveText(networkPath, path, size);
    }

    DirectorySession session;
    if (!session)
        return ERROR_UNEXP_NET_ERR;
    const std::string file = WindowsPath("TEMP\\ORVEX.POL");
    return GiveText(FetchPolicy(session, source, file) ? file : "", path, size);
}

} // namespace
} // namespace provider

DWORD WINAPI NPGetPolicyPath(char* path, DWORD* size, DWORD)
{
    return provider::Entry([&] { return provider::GetPolicyPath(path, size); });
}
