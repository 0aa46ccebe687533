#include "modules/ldap/document.h"

#include "platform/base/registry.h"

#include <charconv>

namespace ldap {
namespace {

constexpr VEV_ATTR_ID kAddressAttribute{0, 4119};
constexpr char kManagerKey[] = "SOFTWARE\\Tolmar Applications\\Quarvo Manager";

struct Address {
    std::string host;
    DWORD port = 389;
};

/// "ldap://host:port", or a bare host.
Address ParseAddress(std::string_view text)
{
    constexpr std::string_view kEndOfScheme = "//";
    const size_t start = text.find(kEndOfScheme);
    if (start == text.npos)
        return {std::string(text)};
    text.remove_prefix(start + kEndOfScheme.size());
    const size_t colon = text.rfind(':');
    Address address{std::string(text.substr(0, colon))};
    if (colon != text.npos)
        std::from_chars(text.data() + colon + 1, text.data() + text.size(), address.port);
    return address;
}

} // namespace

bool CZelLdapDoc::WriteManagerSettings()
{
    std::string text;
    if (GetStringAttr(kAddressAttribute, text) != VEV_OK && !modules::IsNothingStored(GetResult()))
        return false;
    const Address address = ParseAddress(text);
    std::string name = GetServiceName();
    std::ranges::replace(name, '@', ',');

    const auto manager = base::RegistryKey::Create(HKEY_CURRENT_USER, kManagerKey);
    manager.WriteDword("AutoLoadFiles", TRUE);
    manager.WriteString("ConfigType", "Network");
    const auto network = base::RegistryKey::Create(manager.Get(), "Network");
    network.WriteString("LdapAddressLastConfigured", address.host);
    network.WriteDword("LdapPortLastConfigured", address.port);
    network.WriteString("LdapServerLastConfigured", name);
    return true;
}

} // namespace ldap
