// Completes the partial names that administrators type.
#pragma once

#include "orvex/directory.h"

#include <string>
#include <string_view>

namespace modules {

constexpr size_t kLongestName = VEV_NAME_SIZE;
constexpr size_t kLongestDescription = VEV_DESCRIPTION_SIZE - 1;

/// The group against which partial names are completed.
struct HomeGroup {
    std::string group;
    std::string organization;

    /// The last two parts of a name.
    static HomeGroup Of(std::string_view name);
    /// Of an object, a group or an organization, as the directory spells it. Empty for what it does not know, but
    /// taken from the name itself while it cannot be asked.
    static HomeGroup LookUp(const std::string& name);
    /// The container's group, or the administrator's own if the container is no group. A pattern stands for the
    /// container that it searches.
    static HomeGroup ForNewObject(const std::string& container);
    /// The same, but an organization stands for itself, without a group.
    static HomeGroup ForSelection(const std::string& container);

    std::string FullName() const { return group + '@' + organization; }
    /// Appends what "item" or "item@group" lacks, and drops the blanks around it. A blank text stays as it is.
    std::string CompleteName(std::string_view typed) const;
};

/// Whether it has three parts, none of them blank.
bool IsCompleteName(std::string_view name);

} // namespace modules
