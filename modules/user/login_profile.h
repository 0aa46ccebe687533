// A user's login profile as one text, with lines that end in "\r\n".
#pragma once

#include "automation/client/user_driver.h"

namespace user {

constexpr size_t kLongestProfile = 4096;

/// After a failure of either, the object has the reason.
std::optional<std::string> ReadProfile(dirvale::CDirvaleUserDriver& user);
/// It does not wait for the commit.
bool WriteProfile(dirvale::CDirvaleUserDriver& user, std::string_view text);

} // namespace user
