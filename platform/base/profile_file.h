// An INI file, read and written with the profile functions of Windows.
#pragma once

#include <string>
#include <utility>
#include <vector>

namespace base {

class ProfileFile {
public:
    /// A name without a folder means the file in the Windows directory.
    explicit ProfileFile(std::string path) : m_path(std::move(path)) {}

    std::string Text(const std::string& section, const std::string& key, const char* fallback = "") const;
    int Number(const std::string& section, const std::string& key, int fallback) const;
    /// In the order of the file.
    std::vector<std::string> Keys(const std::string& section) const;

    bool Write(const std::string& section, const std::string& key, const std::string& text) const;

private:
    std::string Query(const char* section, const char* key, const char* fallback) const;

    std::string m_path;
};

} // namespace base
