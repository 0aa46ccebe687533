#include "client/providers/network/browsing/enumeration.h"

#include "client/shared/login_state.h"
#include "platform/base/immortal.h"
#include "platform/base/sync.h"

#include <map>

namespace provider {
namespace {

/// A handle is a number that is never given out twice, so a stale one cannot name another caller's enumeration.
struct OpenEnumerations {
    base::CriticalSection lock;
    std::map<HANDLE, std::shared_ptr<Enumeration>> byHandle;
    uintptr_t lastHandle = 0;
};

base::Immortal<OpenEnumerations> g_open;

} // namespace

Source Listed(std::vector<Resource> resources)
{
    return [resources = std::move(resources)]() mutable { return std::exchange(resources, {}); };
}

const Resource* Enumeration::Peek()
{
    while (m_fetched.empty() && !m_sources.empty()) {
        std::ranges::move(m_sources.front()(), std::back_inserter(m_fetched));
        if (m_fetched.empty())
            m_sources.pop_front();
    }
    return m_fetched.empty() ? nullptr : &m_fetched.front();
}

DWORD OpenEnumeration(HANDLE* handle, const std::function<DWORD(Enumeration&)>& open)
{
    if (!handle)
        return ERROR_INVALID_PARAMETER;
    if (client::LoggedInUser().empty())
        return WN_NOT_LOGGED_ON;
    const auto enumeration = std::make_shared<Enumeration>();
    if (const DWORD error = open(*enumeration))
        return error;
    const std::scoped_lock lock(g_open->lock);
    *handle = reinterpret_cast<HANDLE>(++g_open->lastHandle);
    g_open->byHandle[*handle] = enumeration;
    return WN_SUCCESS;
}

std::shared_ptr<Enumeration> FindEnumeration(HANDLE handle)
{
    const std::scoped_lock lock(g_open->lock);
    const auto found = g_open->byHandle.find(handle);
    return found == g_open->byHandle.end() ? nullptr : found->second;
}

DWORD CloseEnumeration(HANDLE handle)
{
    // Its sessions end after the lock is released, since that takes a request.
    const auto closing = FindEnumeration(handle);
    const std::scoped_lock lock(g_open->lock);
    return g_open->byHandle.erase(handle) ? WN_SUCCESS : WN_BAD_HANDLE;
}

} // namespace provider
