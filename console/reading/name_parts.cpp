#include "console/reading/name_parts.h"

#include "automation/client/name_space_driver.h"

namespace console {

NameParts SplitName(const std::string& name)
{
    dirvale::CDirvaleNameSpaceDriver names;
    names.SetASCIIName(name);
    const auto lookUpError = FailureOf(names);
    names.SetBreakName(names.FormattedName());
    const auto splitError = FailureOf(names);
    return {names.ItemName(), names.GroupName(), names.OrganizationName(), lookUpError, splitError};
}

std::string FormatName(const std::string& name)
{
    dirvale::CDirvaleNameSpaceDriver names;
    names.SetASCIIName(name);
    return names.FormattedName();
}

bool NamesOne(const std::string& part)
{
    return !part.empty() && part.find(kWildcard) == part.npos;
}

std::string OrAny(const std::string& part)
{
    return part.empty() ? kWildcard : part;
}

std::string FirstPart(const std::string& name)
{
    return name.substr(0, name.find('@'));
}

} // namespace console
