// The client's group of program items.
#pragma once

#include <string>

namespace setup {

/// Makes the install set's items the content of `group`, and drops the `previous` group if it had another name.
/// An empty `group` only drops the previous one.
void InstallProgramGroup(const std::string& group, const std::string& previous);

/// Takes out the items that start an installed file, and the group if that empties it.
void RemoveProgramGroup();

} // namespace setup
