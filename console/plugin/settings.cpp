#include "console/plugin/settings.h"

#include "platform/appfw/message_box.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

namespace console {
namespace {

const char* LibrarySuffix(DWORD language, Translations translations)
{
    const bool all = translations == Translations::WithChineseAndKorean;
    switch (language) {
    case LANG_GERMAN:
        return "DEU.dll";
    case LANG_SPANISH:
        return "ESP.dll";
    case LANG_FRENCH:
        return "FRA.dll";
    case LANG_JAPANESE:
        return "JPN.dll";
    case LANG_CHINESE:
        return all ? "CHS.dll" : nullptr;
    case LANG_KOREAN:
        return all ? "KOR.dll" : nullptr;
    default:
        return nullptr;
    }
}

} // namespace

std::string InstalledText(const std::string& key, const char* value)
{
    base::RegistryKey::Value text;
    if (base::RegistryKey::Open(HKEY_LOCAL_MACHINE, key).Read(value, text) != ERROR_SUCCESS || text.type != REG_SZ)
        return {};
    return std::string(base::TextIn({reinterpret_cast<const char*>(text.data.data()), text.data.size()}));
}

DWORD InstalledLanguage()
{
    return base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kLanguageKey).ReadDword("LanguageID").value_or(LANG_ENGLISH);
}

std::string LanguageLibrary(std::string_view prefix, Translations translations)
{
    const char* suffix = LibrarySuffix(InstalledLanguage(), translations);
    return suffix ? std::string(prefix) + suffix : std::string();
}

bool UseInstalledLanguage(std::string_view prefix, appfw::Module& module)
{
    const std::string library = LanguageLibrary(prefix);
    if (library.empty() || module.UseResourceLibrary(library))
        return true;
    appfw::ShowMessage(base::Format("%s - %s", "Failed to load the resource library", library.c_str()));
    return false;
}

} // namespace console
