// What each build lists for a scope.
#pragma once

#include "client/providers/network/browsing/enumeration.h"

namespace provider {

/// `container` has no names at the top level. Returns a Win32 error.
DWORD OpenScope(DWORD scope, DWORD type, const Resource& container, Enumeration& enumeration);

/// Windows 95 only: the remote name of the container that holds the search patterns.
constexpr std::string_view kSearchPatternsEntry = "86f697a0-0e82-11d1-a1ae-00001b27fc8c";

} // namespace provider
