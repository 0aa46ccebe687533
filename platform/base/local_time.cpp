#include "platform/base/local_time.h"

#include <windows.h>

#include <ctime>

namespace base {

std::optional<std::string> LocalDateAndTime(uint32_t secondsSince1970, std::string_view separator)
{
    constexpr int kFirstYear = 1900;
    const __time64_t time = secondsSince1970;
    const std::tm* local = _localtime64(&time);
    if (!local)
        return std::nullopt;
    const SYSTEMTIME fields{.wYear = static_cast<WORD>(local->tm_year + kFirstYear),
                            .wMonth = static_cast<WORD>(local->tm_mon + 1),
                            .wDayOfWeek = static_cast<WORD>(local->tm_wday),
                            .wDay = static_cast<WORD>(local->tm_mday),
                            .wHour = static_cast<WORD>(local->tm_hour),
                            .wMinute = static_cast<WORD>(local->tm_min),
                            .wSecond = static_cast<WORD>(local->tm_sec)};
    char date[256];
    char clock[64];
    if (!GetDateFormatA(LOCALE_USER_DEFAULT, DATE_LONGDATE, &fields, nullptr, date, sizeof date) ||
        !GetTimeFormatA(LOCALE_USER_DEFAULT, 0, &fields, nullptr, clock, sizeof clock))
        return std::nullopt;
    return std::string(date).append(separator).append(clock);
}

} // namespace base
