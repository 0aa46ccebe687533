// How a logon made for Windows tells the login program that a profile is still to be run: it leaves the time of the
// user's previous login, which that program shows, in ORVEX.INI.
#pragma once

#include "platform/base/profile_file.h"

namespace provider {

/// In front of that text on the login program's command line.
constexpr char kRunProfileSwitch[] = "/PROCPROF:";

inline std::string ReadLastLogin()
{
    constexpr size_t kLongest = 31;
    return base::ProfileFile("ORVEX.INI").Text("Login", "LastLogin").substr(0, kLongest);
}

/// Empty when no profile is to be run.
inline void WriteLastLogin(const std::string& text)
{
    base::ProfileFile("ORVEX.INI").Write("Login", "LastLogin", text);
}

} // namespace provider
