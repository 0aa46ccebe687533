#include "client/providers/names/unc_name.h"

#include "client/providers/names/directory_session.h"
#include "client/shared/settings.h"
#include "platform/base/immortal.h"
#include "platform/base/strings.h"

#include <vector>

namespace provider {
namespace {

/// One way to read a path: this component as an object of this kind, with this path inside it.
struct Reading {
    std::string_view component;
    ObjectKind kind;
    std::string path;
};

std::string_view TakeComponent(std::string_view& rest)
{
    const std::string_view component = rest.substr(0, rest.find('\\'));
    rest.remove_prefix(std::min(component.size() + 1, rest.size()));
    return component;
}

std::optional<std::string> Complete(DirectorySession& session, std::string_view partial, ObjectKind kind)
{
    const auto complete = kind == ObjectKind::Organization ? VevFormatSDvOrg
                          : kind == ObjectKind::Group      ? VevFormatSDvGroup
                                                           : VevFormatSDvName;
    char full[VEV_NAME_SIZE];
    uint16_t size = sizeof full;
    if (partial.empty() || complete(session.Get(), std::string(partial).c_str(), full, &size) != VEV_OK)
        return std::nullopt;
    return full;
}

/// In the order in which they are to be tried.
std::vector<Reading> ReadingsOf(std::string_view rest, DirectorySession& session)
{
    using enum ObjectKind;
    const std::string_view first = TakeComponent(rest);
    const std::string_view second = TakeComponent(rest);
    if (second.empty() && rest.empty())
        return {{first, Organization}, {first, Group}, {first, Item}};

    const bool firstIsQualified = first.find('@') != first.npos;
    const bool secondIsQualified = second.find('@') != second.npos;
    const Reading firstAsItem{first, Item, JoinUncRemainder(second, rest)};
    const Reading secondAsItem{second, Item, std::string(rest)};
    if (firstIsQualified && secondIsQualified)
        return {};
    if (firstIsQualified)
        return {firstAsItem};
    if (secondIsQualified)
        return {secondAsItem, {second, Group, std::string(rest)}};
    if (!rest.empty())
        return {firstAsItem, secondAsItem};
    // The pseudo server's name may be an item's too; an organization behind it still means that organization.
    if (Complete(session, first, Item))
        return {{second, Organization}, firstAsItem};
    return {{second, Organization}, {second, Group}, secondAsItem};
}

} // namespace

std::optional<std::string> GetUncKey()
{
    auto key = client::Settings().ReadString("UNCKey");
    return key && !key->empty() && key->size() < VEV_NAME_SIZE ? key : std::nullopt;
}

const std::string& UncKey()
{
    static base::Immortal<std::string> key(GetUncKey().value_or("Dirvale"));
    return *key;
}

std::string MakeUncName(std::string_view name)
{
    if (name.starts_with(kUncPrefix))
        name.remove_prefix(kUncPrefix.size());
    return std::string(kUncPrefix).append(UncKey()).append("\\").append(name);
}

std::string_view WithoutUncKey(std::string_view remote)
{
    if (remote.starts_with(kUncPrefix))
        remote.remove_prefix(kUncPrefix.size());
    if (base::StartsWithNoCase(remote, UncKey() + '\\'))
        remote.remove_prefix(UncKey().size() + 1);
    return remote;
}

std::string JoinUncRemainder(std::string_view first, std::string_view second)
{
    return std::string(first).append(first.empty() || second.empty() ? "" : "\\").append(second);
}

UncName ParseUncName(std::string_view unc)
{
    if (!unc.starts_with(kUncPrefix))
        return {UncError::NotUnc};
    if (unc.size() >= MAX_PATH)
        return {UncError::TooLong};
    if (DirectorySession session; session) {
        for (Reading& reading : ReadingsOf(unc.substr(kUncPrefix.size()), session)) {
            if (auto object = Complete(session, reading.component, reading.kind))
                return {UncError::None, reading.kind, std::move(*object), std::move(reading.path)};
        }
    }
    return {UncError::NoSuchObject};
}

} // namespace provider
