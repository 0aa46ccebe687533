// The library's language, whose resources and help file the registry names.
#pragma once

#include <windows.h>

#include <string>

namespace browse {

class CBrowseLanguage {
public:
    /// English changes nothing. Any other language that is not installed gets a message.
    void Choose(LANGID language);
    /// The last one asked for, whether or not it is installed.
    LANGID GetLanguageId() const { return m_languageId; }

private:
    static constexpr LANGID kDefault = MAKELANGID(LANG_ENGLISH, SUBLANG_ENGLISH_US);

    bool SetLanguage(LANGID language);
    bool Load(const std::string& subkey);

    LANGID m_languageId = kDefault;
    bool m_loaded = false;
};

/// The one of the process.
CBrowseLanguage& Language();

} // namespace browse
