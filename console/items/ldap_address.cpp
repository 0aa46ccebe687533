/*
 * Takes both texts apart with plain string searches, the address into host and port, the path by
 * erasing until nothing stray is found.
 */
#include "console/items/ldap_address.h"

#include "console/types/categories.h"

namespace console {

LdapAddress ParseLdapAddress(const std::string& text)
{
    constexpr std::string_view kAfterScheme = "//";
    const size_t slashes = text.find(kAfterScheme);
    if (slashes == text.npos)
        return {text};
    const std::string rest = text.substr(slashes + kAfterScheme.size());
    const size_t colon = rest.rfind(':');
    if (colon == rest.npos)
        return {rest};
    return {rest.substr(0, colon), LeadingNumber(rest.substr(colon + 1)).value_or(kDefaultLdapPort)};
}

std::string NormaliseProgramPath(std::string path)
{
    // "C:\:\Tools" loses two characters at index 2 and becomes "C:\Tools".
    for (size_t at; (at = path.find("\\:\\")) != path.npos;)
        path.erase(at, 2);
    // The pair with which a network path begins stays.
    for (size_t at; (at = path.find("\\\\", 1)) != path.npos;)
        path.erase(at, 1);
    return path;
}

} // namespace console
