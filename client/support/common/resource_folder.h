// Where the resources of the user's language lie. Every call reads the registry anew.
#pragma once

#include "platform/base/registry.h"

#include <string_view>

namespace common {

constexpr char kDefaultLocation[] = "USA";
constexpr size_t kLongestLocation = 15;

/// A key's location; one that is too long counts as absent.
std::optional<std::string> ReadLocation(const base::RegistryKey& key, size_t longest = kLongestLocation);

/// The folder of this process's resource libraries and help files: the install set's for the setup programs, else the
/// installed client's, else the system directory.
std::string ResourceFolder();

/// Whether the running program's file has this name.
bool ProgramIs(std::string_view fileName);

} // namespace common
