#pragma once

#include "lib/api/login/login_procedures.h"

namespace api {

/// The settings of a workstation that prefers IP.
constexpr char kIpSettingsFile[] = "gvx.ini";

/// The full names that a typed name may stand for, by the workstation's login search list.
Status BuildLoginNames(const char* typed, VEV_LOGIN_NAMES& candidates);

} // namespace api
