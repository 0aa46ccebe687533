// The name patterns that browsing offers. The toolkit's search list is the same key of ORVEX.INI.
#pragma once

#include <string>
#include <vector>

namespace support {

/// The size that all users of the key allow it.
constexpr size_t kSearchListSize = 8192;

/// Never empty.
std::vector<std::string> ReadSearchPatterns();
/// Writes those that fit, from the first on.
bool WriteSearchPatterns(std::vector<std::string> patterns);

} // namespace support
