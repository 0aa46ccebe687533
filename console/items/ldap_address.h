// The texts from which the LDAP configuration program is started.
#pragma once

#include <cstdint>
#include <string>

namespace console {

constexpr int32_t kDefaultLdapPort = 389;

struct LdapAddress {
    std::string host;
    int32_t port = kDefaultLdapPort;

    bool operator==(const LdapAddress&) const = default;
};

/// "scheme://host:port". A text without the two slashes is a host as it stands.
LdapAddress ParseLdapAddress(const std::string& text);

/// Undoes the doubled backslashes and stray colons that the program's installer leaves in its path.
std::string NormaliseProgramPath(std::string path);

} // namespace console
