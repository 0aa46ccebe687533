#include "orvex/client_support.h"
#include "platform/base/strings.h"

#include <algorithm>

BOOL WINAPI GetPrivateProfileBool(const char* section, const char* key, BOOL fallback, const char* iniFile)
{
    char value[32] = "";
    GetPrivateProfileStringA(section, key, "", value, sizeof value, iniFile);
    const auto isOneOf = [&](std::initializer_list<const char*> words) {
        return std::ranges::any_of(words, [&](const char* word) { return base::EqualsNoCase(value, word); });
    };
    if (isOneOf({"true", "yes", "1"}))
        return TRUE;
    return isOneOf({"false", "no", "0"}) ? FALSE : fallback;
}

BOOL WINAPI WritePrivateProfileBool(const char* section, const char* key, BOOL value, const char* iniFile)
{
    return WritePrivateProfileStringA(section, key, value ? "1" : "0", iniFile);
}
