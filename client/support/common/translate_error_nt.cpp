#include "orvex/client_common.h"
#include "platform/base/event_log.h"
#include "platform/base/guarded.h"

#include <algorithm>
#include <string>

namespace {

constexpr DWORD kNoEquivalent = 0xFFFFFFFF;

struct Translation {
    DWORD error;
    std::initializer_list<VEV_STATUS> statuses;
};

// The statuses are the login's, which orvex/login.h explains.
const Translation kTranslations[] = {
    {ERROR_NETWORK_ACCESS_DENIED, {1801, 1802}},
    {ERROR_INVALID_NAME, {1803, 1808, 1824, 1825}},
    {ERROR_NO_SUCH_LOGON_SESSION, {1804, 1813, 1832}},
    {ERROR_NETWORK_BUSY, {1805, 1806, 1810, 1811, 1833}},
    {ERROR_SERVICE_NOT_FOUND, {1807, 1809, 1827}},
    {ERROR_INCORRECT_ADDRESS, {1812, 1814}},
    {ERROR_UNKNOWN_REVISION, {1815}},
    {ERROR_SUCCESS, {1816}},
    {ERROR_LOGON_FAILURE, {1817}},
    {ERROR_LOGON_TYPE_NOT_GRANTED, {1818}},
    {ERROR_ACCOUNT_RESTRICTION, {1819}},
    {ERROR_NO_SUCH_USER, {1820, 1821}},
    {ERROR_LOGON_SESSION_EXISTS, {1822}},
    {kNoEquivalent, {1828, 1829, 1830, 1831, 1834, 1835, 1836, 1837}},
};

DWORD Win32ErrorFor(VEV_STATUS status)
{
    for (const Translation& row : kTranslations) {
        if (std::ranges::count(row.statuses, status))
            return row.error;
    }
    return ERROR_BAD_NET_NAME;
}

} // namespace

DWORD WINAPI OrvexTranslateError(VEV_STATUS status, const char* text)
{
    if (GetPrivateProfileIntA("EventLog", "FunctionErrors", 0, "ORVEX.INI")) {
        base::Guarded([&] {
            base::LogEvent(VEV_EVENT_SOURCE, EVENTLOG_ERROR_TYPE, VEV_EVENT_FUNCTION_ERROR,
                           {text ? text : "", std::to_string(status).c_str()});
        });
    }
    // Last of all, because the calls above set errors of their own.
    const DWORD error = Win32ErrorFor(status);
    SetLastError(error);
    return error;
}
