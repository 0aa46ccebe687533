#include "automation/server/directory/dates.h"

#include "platform/appfw/automation/bstr.h"

namespace ole {
namespace {

std::optional<DATE> ToDate(SYSTEMTIME time)
{
    DATE date = 0;
    return time.wMonth && time.wDay && SystemTimeToVariantTime(&time, &date) ? std::optional(date) : std::nullopt;
}

std::string Format(const SYSTEMTIME& time, ULONG flags)
{
    appfw::Bstr text;
    if (const auto date = ToDate(time))
        VarBstrFromDate(*date, LOCALE_USER_DEFAULT, flags, text.Receive());
    return appfw::TextOf(text.Get());
}

std::optional<DATE> Parse(std::string_view text, ULONG flags)
{
    DATE date = 0;
    const HRESULT result = VarDateFromStr(appfw::MakeBstr(text).Get(), LOCALE_USER_DEFAULT, flags, &date);
    return SUCCEEDED(result) ? std::optional(date) : std::nullopt;
}

VEV_TIME ConvertRawTime(uint32_t raw)
{
    // When no server converts it the call fails, but still gives the workstation's local time.
    VEV_TIME time{};
    VevConvRawToTime(nullptr, raw, &time);
    return time;
}

} // namespace

std::string FormatTimeText(uint32_t raw)
{
    if (raw == 0)
        return {};
    const VEV_TIME time = ConvertRawTime(raw);
    return Format({time.year, time.month, time.dayOfWeek, time.day, time.hour, time.minute, time.second}, 0);
}

std::string FormatDate(SYSTEMTIME day)
{
    return Format(day, VAR_DATEVALUEONLY);
}

std::optional<SYSTEMTIME> ParseDate(const std::string& text)
{
    const auto date = Parse(text, VAR_DATEVALUEONLY);
    SYSTEMTIME time{};
    // A time without a date is taken for one on day 0.
    if (!date || *date < 1 || !VariantTimeToSystemTime(*date, &time))
        return std::nullopt;
    return SYSTEMTIME{.wYear = time.wYear, .wMonth = time.wMonth, .wDay = time.wDay};
}

bool LiesAhead(SYSTEMTIME day)
{
    SYSTEMTIME now;
    GetLocalTime(&now);
    return ToDate(day) >= ToDate(now);
}

std::optional<int> ParseTimeOfDay(std::string_view text)
{
    const auto date = Parse(text, 0);
    SYSTEMTIME time{};
    // A date would pass for its midnight.
    if (!date || *date < 0 || *date >= 1 || !VariantTimeToSystemTime(*date, &time))
        return std::nullopt;
    return time.wHour * 60 + time.wMinute;
}

} // namespace ole
