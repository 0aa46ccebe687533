#include "lib/api/variables/registry_lock.h"

#include "platform/base/trace.h"

namespace api {

RegistryLock::RegistryLock() : m_mutex(CreateMutexA(nullptr, FALSE, "VevWaitRegistry"))
{
    constexpr DWORD kWait = 10'000;
    if (!m_mutex)
        base::Trace("[LOCK] error %d trying to get registry mutex.\r\n", static_cast<int>(GetLastError()));
    else if (!m_hold.emplace(m_mutex.Get(), kWait))
        base::Trace("[LOCK] wait timed out.\r\n");
}

} // namespace api
