/*
 * Sorts a parsed path into the resource that Windows should see for it, and works out the resource
 * one step above, from the name alone.
 */
#include "client/providers/network/paths.h"

#include "platform/base/files.h"

namespace provider {

std::optional<Resource> DescribeObject(const UncName& name, DWORD type)
{
    const std::string remote = MakeUncName(name.object);
    if (name.kind == ObjectKind::Item)
        return Resource{RESOURCE_GLOBALNET, type, RESOURCEDISPLAYTYPE_SHARE, RESOURCEUSAGE_CONNECTABLE, remote};
    if (name.kind == ObjectKind::Group && name.path.empty())
        return Resource{RESOURCE_GLOBALNET, type, RESOURCEDISPLAYTYPE_GENERIC, RESOURCEUSAGE_CONTAINER, remote};
    return std::nullopt;
}

Resource ParentOfPath(const UncName& name)
{
    const std::string folder = base::FolderOf(base::Trim(name.path, "\\"));
    // No folder left means that the path lay directly in the share, so the share itself is the
    // parent.
    return {.type = RESOURCETYPE_DISK,
            .displayType = folder.empty() ? DWORD{RESOURCEDISPLAYTYPE_SHARE} : DWORD{RESOURCEDISPLAYTYPE_DIRECTORY},
            .usage = RESOURCEUSAGE_CONNECTABLE,
            .remote = MakeUncName(JoinUncRemainder(name.object, folder))};
}

} // namespace provider
