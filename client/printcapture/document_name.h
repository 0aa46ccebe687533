// The print redirector passes a port's settings to the print provider in the name of the document.
#pragma once

#include <string_view>

namespace capture {

/// The banner text follows, then a backslash and the paper format.
constexpr std::string_view kSettingsPrefix = "\\\\ORVEX\\";

} // namespace capture
