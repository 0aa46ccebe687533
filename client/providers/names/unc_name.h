// Between the directory's names and Windows' network paths. Windows sees every object as a share of one pseudo server,
// the UNC key: \\Dirvale\Docs@Sales@Acme\folder.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace provider {

constexpr std::string_view kUncPrefix = "\\\\";

/// The key that the registry sets, if it sets a usable one.
std::optional<std::string> GetUncKey();
/// The key in force, read once.
const std::string& UncKey();

/// A leading "\\" of `name` is dropped.
std::string MakeUncName(std::string_view name);
/// A remote name without "\\" and the key in force.
std::string_view WithoutUncKey(std::string_view remote);
/// Joins with a backslash, unless either part is empty.
std::string JoinUncRemainder(std::string_view first, std::string_view second);

enum class UncError {
    None = 0,
    NotUnc = 6,
    TooLong = 7,
    NoSuchObject = 9,
};

enum class ObjectKind {
    None = 0,
    Organization = 1,
    Group = 2,
    Item = 3,
};

struct UncName {
    UncError error = UncError::None;
    ObjectKind kind = ObjectKind::None;
    std::string object; ///< its full name
    std::string path;   ///< inside the object, without a leading backslash
};

/// Asks the directory which object a network path names. Either of its first two components may be the object.
UncName ParseUncName(std::string_view unc);

} // namespace provider
