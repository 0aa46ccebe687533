#pragma once

#include "installer/engine/install_path.h"

#include <array>

namespace installer {

class CFileVersion {
public:
    /// The most significant word comes first.
    using Words = std::array<uint16_t, 4>;

    /// False when the file has no version resource.
    bool Load(const CInstallPath& file);
    Words GetVersion() const { return m_words; }
    bool IsNewerThan(const CFileVersion& other) const { return m_words > other.m_words; }

private:
    Words m_words{};
};

/// Versions decide, and a file with one beats a file without. Between two without, the later time wins.
bool Supersedes(const CInstallPath& newFile, const CInstallPath& oldFile);

} // namespace installer
