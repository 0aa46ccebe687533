#include "lib/api/login/lockout.h"

#include "lib/api/login/login_procedures.h"
#include "lib/wire/unended_login.h"
#include "orvex/workstation.h"

#include <cstdio>

namespace api {

LoginLockout TakeLoginLockout()
{
    constexpr uint32_t kWaitMilliseconds = 50000;
    return LoginLockout(VevLockoutOtherUsers(wire::kLoginLockout, kWaitMilliseconds));
}

bool SomebodyIsLoggedIn()
{
    Name user;
    return VevGetUserName(user.data()) == VEV_OK && !user.empty();
}

} // namespace api

void* WINAPI VevLockoutOtherUsers(const char* prefix, uint32_t milliseconds)
{
    api::Name user;
    if (VevGetUserName(user.data()) != VEV_OK)
        user = "";
    constexpr size_t kLongestParts = 257;
    if (!prefix || std::string_view(prefix).size() + user.size() > kLongestParts)
        return nullptr;
    char name[MAX_PATH];
    std::snprintf(name, sizeof name, "%.*s$%.*s", static_cast<int>(kLongestParts), prefix,
                  static_cast<int>(user.size()), user.c_str());

    base::KernelHandle mutex(CreateMutexA(nullptr, FALSE, name));
    if (!mutex)
        return nullptr;
    // A holder that died leaves the mutex to us.
    const DWORD wait = WaitForSingleObject(mutex.Get(), milliseconds);
    return wait == WAIT_OBJECT_0 || wait == WAIT_ABANDONED ? mutex.Release() : nullptr;
}

int WINAPI VevReleaseLockout(void* mutex)
{
    ReleaseMutex(mutex);
    return CloseHandle(mutex);
}
