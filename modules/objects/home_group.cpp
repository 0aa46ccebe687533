#include "modules/objects/home_group.h"

#include "automation/client/logged_in_driver.h"
#include "automation/client/name_space_driver.h"
#include "lib/wire/outcome.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace modules {
namespace {

/// What follows a pattern's last wildcard: "Support@Acme" for "*@Support@Acme".
std::string WithoutWildcards(const std::string& container)
{
    const size_t wildcard = container.rfind('*');
    if (wildcard == container.npos)
        return container;
    const size_t separator = container.find('@', wildcard);
    return separator == container.npos ? "" : container.substr(separator + 1);
}

} // namespace

HomeGroup HomeGroup::Of(std::string_view name)
{
    const auto parts = base::Split(name, '@');
    if (parts.size() < 2)
        return {};
    return {std::string(parts[parts.size() - 2]), std::string(parts.back())};
}

HomeGroup HomeGroup::LookUp(const std::string& name)
{
    dirvale::CDirvaleNameSpaceDriver names;
    names.SetASCIIName(name);
    if (wire::MeansNoObject(names.ObjectErrorCode()))
        return {};
    names.SetBreakName(names.ObjectErrorCode() ? name : names.FormattedName());
    return {names.GroupName(), names.OrganizationName()};
}

HomeGroup HomeGroup::ForNewObject(const std::string& container)
{
    const std::string named = WithoutWildcards(container);
    return LookUp(named.find('@') == named.npos ? dirvale::CLoggedInDriver().UserName() : named);
}

HomeGroup HomeGroup::ForSelection(const std::string& container)
{
    const HomeGroup selected = LookUp(WithoutWildcards(container));
    return selected.organization.empty() ? ForNewObject({}) : selected;
}

std::string HomeGroup::CompleteName(std::string_view typed) const
{
    const std::string name(base::Trim(typed));
    if (name.empty())
        return std::string(typed);
    const auto separators = std::ranges::count(name, '@');
    return separators > 1 ? name : name + '@' + (separators == 0 ? FullName() : organization);
}

bool IsCompleteName(std::string_view name)
{
    const auto parts = base::Split(name, '@');
    return parts.size() == 3 && std::ranges::none_of(parts, [](auto part) { return base::Trim(part).empty(); });
}

} // namespace modules
