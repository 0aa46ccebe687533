// Names and patterns, taken apart by the directory's rules.
#pragma once

#include "console/resources/resource.h"
#include "platform/appfw/texts.h"

#include <optional>

namespace console {

constexpr char kWildcard[] = "*";
/// The organization whose groups are the servers.
constexpr char kServersOrganization[] = "Servers";

struct NameParts {
    std::string item;
    std::string group;
    std::string organization;
    /// Why the directory did not take the name; the parts may be there all the same.
    std::optional<std::string> lookUpError;
    /// Why there are no parts.
    std::optional<std::string> splitError;
};

/// Asks the directory, so that the parts come back as it spells them.
NameParts SplitName(const std::string& name);
std::string FormatName(const std::string& name);

/// Whether a part is given, and is no pattern.
bool NamesOne(const std::string& part);
/// The part, or the wildcard in place of none.
std::string OrAny(const std::string& part);
/// "S1" of "S1@Servers".
std::string FirstPart(const std::string& name);

/// What went wrong in an object's last call, or that it could not be created.
template <typename Driver>
std::optional<std::string> FailureOf(const Driver& object)
{
    if (!object.IsConnected())
        return appfw::LoadText(IDS_AUTOMATION_MISSING);
    const int32_t status = object.ObjectErrorCode();
    if (status == 0)
        return std::nullopt;
    // The wording comes from a server, which may be what has failed.
    const std::string text = object.ErrorString();
    return text.empty() ? appfw::FormatText(IDS_DIRECTORY_FAILED, status) : text;
}

} // namespace console
