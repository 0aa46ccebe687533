#include "console/browse/language.h"

#include "platform/appfw/message_box.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace browse {
namespace {

/// A subkey for each language, named by its id in hexadecimal.
constexpr char kLanguagesKey[] = "SOFTWARE\\Tolmar Applications\\Dirvale Browser\\Language\\";
constexpr int kHexadecimal = 16;

/// The subkey of the language itself, else one of the same primary language, else that of the fallback.
std::optional<std::string> BestSubkey(LANGID language, LANGID fallback)
{
    const auto subkeys = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kLanguagesKey).SubkeyNames();
    const auto named = [&](LANGID id) {
        return std::ranges::find_if(subkeys, [text = base::Format("%x", id)](const std::string& name) {
            return base::EqualsNoCase(name, text);
        });
    };
    const auto related = std::ranges::find_if(subkeys, [&](const std::string& name) {
        const auto id = base::ParseUnsigned(name, kHexadecimal);
        return id && PRIMARYLANGID(*id) == PRIMARYLANGID(language);
    });
    for (const auto found : {named(language), related, named(fallback)}) {
        if (found != subkeys.end())
            return *found;
    }
    return std::nullopt;
}

} // namespace

CBrowseLanguage& Language()
{
    static CBrowseLanguage language;
    return language;
}

void CBrowseLanguage::Choose(LANGID language)
{
    if (PRIMARYLANGID(language) != LANG_ENGLISH && !SetLanguage(language))
        appfw::ShowMessage("Current language is not supported!\n\nUsing English(United States)");
}

bool CBrowseLanguage::SetLanguage(LANGID language)
{
    if (m_loaded && language == m_languageId)
        return true;
    m_languageId = language;
    appfw::ThisModule().DropResourceLibrary();
    appfw::ThisModule().SetHelpFile({});
    const auto subkey = BestSubkey(language, kDefault);
    m_loaded = subkey && Load(*subkey);
    return m_loaded;
}

bool CBrowseLanguage::Load(const std::string& subkey)
{
    const auto key = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, kLanguagesKey + subkey);
    const auto library = key.ReadString("Resource");
    if (!library || !appfw::ThisModule().UseResourceLibrary(*library))
        return false;
    appfw::ThisModule().SetHelpFile(key.ReadString("Help").value_or(""));
    return true;
}

} // namespace browse
