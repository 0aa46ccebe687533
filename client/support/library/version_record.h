// The version resource of a loaded module.
#pragma once

#include <windows.h>

#include <string>
#include <vector>

namespace support {

/// Everything reads as empty when the module has none.
class VersionRecord {
public:
    explicit VersionRecord(HMODULE module);

    /// A string of the first translation.
    std::string Text(const char* name) const;
    /// The name of the first translation's language.
    std::string Language() const;
    /// What is said of a special or a private build, else the comments.
    std::string BuildLine() const;

private:
    struct Translation {
        WORD language;
        WORD codePage;
    };

    /// The length is in characters for a string, else in bytes.
    const void* Find(const char* path, UINT& length) const;
    template <typename Record>
    const Record* FindRecord(const char* path) const;
    const Translation* FirstTranslation() const;

    std::vector<BYTE> m_data;
};

} // namespace support
