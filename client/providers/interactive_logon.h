// Where the provider records the id of the interactive Windows logon, for the logon package to know its end.
#pragma once

namespace provider {

/// Under HKEY_LOCAL_MACHINE.
constexpr char kLoginKey[] = "SOFTWARE\\Tolmar\\Login";
constexpr char kInteractiveLogonValue[] = "InteractiveLuid";

} // namespace provider
