#include "lib/api/login/last_login.h"

#include "orvex/login.h"
#include "platform/base/strings.h"

#include <windows.h>

#include <algorithm>

namespace api {
namespace {

constexpr std::string_view kWeekdays[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
constexpr std::string_view kMonths[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                        "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};

/// Takes the words of a text one by one; what is missing or wrong reads as zero.
class Words {
public:
    explicit Words(std::string_view text) : m_rest(text) {}

    WORD Number() { return static_cast<WORD>(base::ParseUnsigned(Next()).value_or(0)); }

    WORD OneOf(std::span<const std::string_view> names, WORD firstValue)
    {
        const auto found = std::ranges::find(names, Next());
        return found == names.end() ? 0 : static_cast<WORD>(firstValue + (found - names.begin()));
    }

private:
    std::string_view Next()
    {
        constexpr std::string_view kSeparators = " :\r\n";
        m_rest = base::Trim(m_rest, kSeparators);
        const std::string_view word = m_rest.substr(0, m_rest.find_first_of(kSeparators));
        m_rest.remove_prefix(word.size());
        return word;
    }

    std::string_view m_rest;
};

SYSTEMTIME Parse(std::string_view text)
{
    Words words(text);
    SYSTEMTIME time{};
    time.wDayOfWeek = words.OneOf(kWeekdays, 0);
    time.wMonth = words.OneOf(kMonths, 1);
    time.wDay = words.Number();
    time.wHour = words.Number();
    time.wMinute = words.Number();
    time.wSecond = words.Number();
    time.wYear = words.Number();
    return time;
}

} // namespace

std::string LocalizeLastLogin(std::string_view text)
{
    const SYSTEMTIME when = Parse(text);
    char date[VEV_LOCAL_LAST_LOGIN_SIZE];
    if (!GetDateFormatA(LOCALE_SYSTEM_DEFAULT, DATE_LONGDATE, &when, nullptr, date, sizeof date))
        return {};
    char time[32];
    if (!GetTimeFormatA(LOCALE_SYSTEM_DEFAULT, 0, &when, nullptr, time, sizeof time))
        return date;
    return base::Format("%s %s", date, time);
}

} // namespace api
