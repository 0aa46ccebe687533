// The login security of a user or a group as a value, and its way to and from either automation object.
#pragma once

#include "automation/client/security_driver.h"

#include <algorithm>
#include <array>
#include <functional>

namespace modules {

struct PasswordRules {
    /// 0 is no minimum.
    int16_t minimumLength = 0;
    /// 0 is for ever.
    int16_t weeks = 0;
    bool forceChange = false;
    bool canChangeProfile = true;
    bool canChangePassword = true;
};

struct LoginRestrictions {
    /// 0 is no limit.
    int16_t maximumSessions = 0;
    /// dirvale::RefusedClient bits.
    int16_t clientMask = 0;
    std::vector<dirvale::LoginLocation> locations;
};

struct LoginTimes {
    /// Holds while no day has times of its own.
    std::string everyDay;
    /// From Sunday on.
    std::array<std::string, dirvale::kSaturday> days;
    bool forceTermination = false;
};

/// As constructed, it restricts nothing.
struct SecuritySettings {
    PasswordRules password;
    LoginRestrictions restrictions;
    LoginTimes times;
};

namespace detail {

/// One property has a different name in the two objects.
std::string DefaultTimesOf(const auto& object)
{
    if constexpr (requires { object.DefaultLogin(); })
        return object.DefaultLogin();
    else
        return object.DefaultLoginTime();
}

void SetDefaultTimesOf(auto& object, std::string_view ranges)
{
    if constexpr (requires { object.DefaultLogin(); })
        object.SetDefaultLogin(ranges);
    else
        object.SetDefaultLoginTime(ranges);
}

/// A user's MustChangePassword would follow the rule, but whether a password is due now is another matter.
void SetForceChange(auto& object, bool force)
{
    if constexpr (requires { object.MustChangePassword(); }) {
        const bool mustChange = object.MustChangePassword();
        object.SetForcePasswordChange(force);
        if (object.MustChangePassword() != mustChange)
            object.SetMustChangePassword(mustChange);
    } else {
        object.SetForcePasswordChange(force);
    }
}

bool ReplaceLocations(auto& object, const LoginRestrictions& held, const LoginRestrictions& wanted)
{
    if (held.locations == wanted.locations)
        return true;
    int16_t index = 0;
    return std::ranges::all_of(held.locations, [&](const auto& place) { return object.DeleteLocRestriction(place); }) &&
           std::ranges::all_of(wanted.locations,
                               [&](const auto& place) { return object.AddLocRestriction(index++, place); });
}

} // namespace detail

/// What a bound object holds, changes that await their commit included. False when it holds only the defaults, as it
/// does for all but its administrators; its ErrorString then says so.
bool ReadSecurity(auto& object, SecuritySettings& settings)
{
    settings = {.password = {object.MinimumPasswordLength(), object.PasswordLife(), object.ForcePasswordChange(),
                             object.CanChangeProfile(), object.CanChangePassword()},
                .restrictions = {object.MaximumSessions(), object.ClientMask()},
                .times = {.everyDay = detail::DefaultTimesOf(object), .forceTermination = object.ForceTermination()}};
    for (int16_t day = dirvale::kSunday; std::string & ranges : settings.times.days)
        ranges = object.LoginTimes(day++);
    if (!object.PositionLocRestrictionAtStart())
        return false;
    while (const auto place = object.ReadNextLocRestriction())
        settings.restrictions.locations.push_back(*place);
    return object.ObjectErrorCode() == dirvale::kOutOfRange;
}

/// Sets what differs, and stops at the first refusal. The object has still to be committed.
template <typename Driver>
bool WriteSecurity(Driver& object, const SecuritySettings& wanted)
{
    SecuritySettings held;
    if (!ReadSecurity(object, held))
        return false;

    bool accepted = true;
    const auto update = [&](const auto& old, const auto& value, auto set) {
        if (accepted && value != old) {
            std::invoke(set, object, value);
            accepted = object.ObjectErrorCode() == 0;
        }
    };
    update(held.password.canChangePassword, wanted.password.canChangePassword, &Driver::SetCanChangePassword);
    update(held.password.canChangeProfile, wanted.password.canChangeProfile, &Driver::SetCanChangeProfile);
    update(held.password.minimumLength, wanted.password.minimumLength, &Driver::SetMinimumPasswordLength);
    update(held.password.weeks, wanted.password.weeks, &Driver::SetPasswordLife);
    update(held.password.forceChange, wanted.password.forceChange, detail::SetForceChange<Driver>);
    update(held.times.everyDay, wanted.times.everyDay, detail::SetDefaultTimesOf<Driver>);
    for (size_t day = 0; day < wanted.times.days.size(); ++day) {
        update(held.times.days[day], wanted.times.days[day],
               [day](Driver& driver, const std::string& text) { driver.SetLoginTimes(dirvale::kSunday + day, text); });
    }
    update(held.times.forceTermination, wanted.times.forceTermination, &Driver::SetForceTermination);
    update(held.restrictions.maximumSessions, wanted.restrictions.maximumSessions, &Driver::SetMaximumSessions);
    update(held.restrictions.clientMask, wanted.restrictions.clientMask, &Driver::SetClientMask);
    return accepted && detail::ReplaceLocations(object, held.restrictions, wanted.restrictions);
}

} // namespace modules
