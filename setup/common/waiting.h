// Waits during which the thread's windows go on working.
#pragma once

#include <windows.h>

namespace setup {

void AwaitPumping(HANDLE object);
void PausePumping(DWORD milliseconds);

} // namespace setup
