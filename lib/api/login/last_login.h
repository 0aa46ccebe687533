#pragma once

#include <string>
#include <string_view>

namespace api {

/// The login service's "Tue Mar  4 09:05:00 1997" as the machine writes dates and times; empty when it is no date.
std::string LocalizeLastLogin(std::string_view text);

} // namespace api
