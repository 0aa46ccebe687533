#include "platform/base/profile_file.h"

#include "platform/base/strings.h"

#include <windows.h>

namespace base {

std::string ProfileFile::Text(const std::string& section, const std::string& key, const char* fallback) const
{
    return Query(section.c_str(), key.c_str(), fallback);
}

int ProfileFile::Number(const std::string& section, const std::string& key, int fallback) const
{
    return GetPrivateProfileIntA(section.c_str(), key.c_str(), fallback, m_path.c_str());
}

std::vector<std::string> ProfileFile::Keys(const std::string& section) const
{
    const std::string block = Query(section.c_str(), nullptr, "");
    std::vector<std::string> keys;
    for (const std::string_view key : Split(block, '\0')) {
        if (!key.empty())
            keys.emplace_back(key);
    }
    return keys;
}

bool ProfileFile::Write(const std::string& section, const std::string& key, const std::string& text) const
{
    return WritePrivateProfileStringA(section.c_str(), key.c_str(), text.c_str(), m_path.c_str());
}

std::string ProfileFile::Query(const char* section, const char* key, const char* fallback) const
{
    // A text that was cut fills the buffer but for one terminator, a list of keys but for two.
    for (std::string text(256, '\0');; text.resize(text.size() * 2)) {
        const DWORD length = GetPrivateProfileStringA(section, key, fallback, text.data(), text.size(), m_path.c_str());
        if (length < text.size() - 2)
            return text.substr(0, length);
    }
}

} // namespace base
