// The one definition of an automation interface, from which its server and its clients take names and ids.
#pragma once

#include "platform/appfw/automation/com_ptr.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <span>
#include <string_view>

namespace appfw {

struct DispatchInterface {
    IID id;
    /// A member's dispatch id is its position here, counted from 1.
    std::span<const std::string_view> members;
    /// What also answers to id 0, if anything.
    std::string_view defaultMember = {};
    /// A collection has kNewEnum besides its numbered members.
    bool isCollection = false;

    static constexpr std::string_view kNewEnum = "_NewEnum";

    /// Without regard to case; DISPID_UNKNOWN when there is no such member.
    constexpr DISPID IdOf(std::string_view name) const
    {
        const auto isNamed = [name](std::string_view member) {
            return std::ranges::equal(member, name,
                                      [](char a, char b) { return base::ToLower(a) == base::ToLower(b); });
        };
        if (const auto found = std::ranges::find_if(members, isNamed); found != members.end())
            return found - members.begin() + 1;
        return isCollection && isNamed(kNewEnum) ? DISPID_NEWENUM : DISPID_UNKNOWN;
    }
};

/// What clients create by name.
struct AutomationClass {
    const char* progId;
    CLSID id;
    const DispatchInterface& dispatch;
};

} // namespace appfw
