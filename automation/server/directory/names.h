// The spelling of directory names, and the three numberings of what a name denotes. Nothing here asks the directory.
#pragma once

#include "automation/interfaces/values.h"
#include "lib/wire/status.h"
#include "orvex/directory.h"
#include "platform/base/fixed_string.h"

#include <string>

namespace ole {

using namespace dirvale;

using NameBuffer = base::FixedString<VEV_NAME_SIZE>;

struct NameParts {
    std::string item;
    std::string group;
    std::string organization;

    /// Empty without a group.
    std::string GroupName() const { return group.empty() ? "" : group + '@' + organization; }
};

/// Counts from the right: one part is an organization. A failure leaves all parts empty.
Status SplitName(const std::string& name, NameParts& parts);
/// Parts that are missing to the right of a given one become "*".
std::string BuildName(const NameParts& parts);

/// What stands before the first "@".
std::string FirstPart(std::string_view name);
bool IsPattern(std::string_view name);
/// Neither empty nor a pattern.
bool IsDefinite(std::string_view part);
/// As the directory compares: without regard to case and accents.
bool SameName(std::string_view left, std::string_view right);
std::string AdminListOf(std::string_view group);

/// A copy of the text after one of the toolkit's in-place conversions.
std::string Converted(std::string_view text, void(WINAPI* convert)(char*));

// A "type" is the directory's VEV_CLASS_... number, a "class" the ClassCode that clients see, and a "view class" the
// number by which attribute views know a kind of object.
constexpr int32_t kNoViewClass = -1;
int32_t ClassOfType(uint32_t type);
uint16_t TypeOfClass(int32_t classCode);
int32_t ViewClassOfType(uint32_t type);

} // namespace ole
