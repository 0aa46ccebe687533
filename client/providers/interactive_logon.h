// Where the provider records the id of the interactive Windows logon, for the logon package to know its end.
#pragma once

namespace provider {

/// In client::kLoginKey.
constexpr char kInteractiveLogonValue[] = "InteractiveLuid";

} // namespace provider
