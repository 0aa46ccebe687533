// Replacing a file that is in use.
#pragma once

#include "installer/engine/install_path.h"

namespace installer {

/// Has `source` take the place of `target` when Windows next starts. Throws when that cannot be arranged.
void ReplaceAtRestart(const CInstallPath& source, const CInstallPath& target);

/// The section of wininit.ini by which Windows 95 renames files as it starts. The profile functions cannot write it,
/// because its keys may repeat.
class CRenameListWriter {
public:
    explicit CRenameListWriter(CInstallPath file) : m_file(std::move(file)) {}

    /// Adds the line unless it is there, and changes nothing else. A failure throws, and leaves the file as it was.
    void Add(const std::string& target, const std::string& source) const;

private:
    void Rewrite(const std::string& content) const;

    CInstallPath m_file;
};

} // namespace installer
