// The client's additions to the shell's property sheets and menus, which do not register themselves.
#pragma once

namespace setup {

void RegisterShellExtensions();
void UnregisterShellExtensions();

} // namespace setup
