#include "setup/common/waiting.h"

#include "platform/base/plain_dialog.h"

namespace setup {

void AwaitPumping(HANDLE object)
{
    constexpr DWORD kMessageArrived = WAIT_OBJECT_0 + 1;
    do
        base::PumpMessages();
    while (MsgWaitForMultipleObjects(1, &object, FALSE, INFINITE, QS_ALLINPUT) == kMessageArrived);
}

void PausePumping(DWORD milliseconds)
{
    const DWORD start = GetTickCount();
    for (DWORD passed = 0; passed < milliseconds; passed = GetTickCount() - start) {
        MsgWaitForMultipleObjects(0, nullptr, FALSE, milliseconds - passed, QS_ALLINPUT);
        base::PumpMessages();
    }
}

} // namespace setup
