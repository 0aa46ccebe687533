#pragma once

#include <string>

namespace update {

/// Readies the copy of a new client for the 16-bit installer, which replaces a file only by one of a higher version.
/// Each file is saved in the subfolder "backup" and then stamped with a version above any real one. The C runtime
/// library is first replaced by the system's, if that is newer.
void PrepareNewFiles(const std::string& folder);

} // namespace update
