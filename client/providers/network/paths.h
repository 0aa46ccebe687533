// What Windows asks about a network path without connecting to it.
#pragma once

#include "client/providers/names/unc_name.h"
#include "client/providers/network/resource.h"

namespace provider {

/// The resource for a path's object. Nothing for a path that names no share or container.
std::optional<Resource> DescribeObject(const UncName& name, DWORD type);

/// The folder or share above a path inside an object.
Resource ParentOfPath(const UncName& name);

template <typename NetResource, typename Char>
DWORD GetResourceInformation(const NetResource* given, void* buffer, DWORD* size, Char** systemPart)
{
    const Resource asked = TakeResource(given);
    const UncName name = ParseUncName(asked.remote);
    const auto object = DescribeObject(name, asked.type);
    if (!object)
        return WN_BAD_NETNAME;
    return GiveResource<NetResource>(*object, buffer, size, name.path.empty() ? "" : '\\' + name.path, systemPart);
}

} // namespace provider
