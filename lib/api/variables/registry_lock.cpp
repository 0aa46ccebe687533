#include "lib/api/variables/registry_lock.h"

#include "platform/base/strings.h"

namespace api {

RegistryLock::RegistryLock() : m_mutex(CreateMutexA(nullptr, FALSE, "VevWaitRegistry"))
{
    constexpr DWORD kWait = 10'000;
    if (!m_mutex) {
        const int error = GetLastError();
        OutputDebugStringA(base::Format("[LOCK] error %d trying to get registry mutex.\r\n", error).c_str());
    } else if (!m_hold.emplace(m_mutex.Get(), kWait)) {
        OutputDebugStringA("[LOCK] wait timed out.\r\n");
    }
}

} // namespace api
