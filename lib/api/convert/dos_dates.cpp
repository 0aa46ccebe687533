#include "orvex/convert.h"

#include <ctime>

namespace {

/// From 1900, where a calendar time's years start, to 1980, where MS-DOS's do.
constexpr int kDosEpoch = 80;

} // namespace

VEV_TIME_T WINAPI VevConvDosDateTimeToTimeT(uint32_t dateAndTime)
{
    if (dateAndTime == 0)
        return 0;
    const auto bits = [&](int first, int count) {
        return static_cast<int>(dateAndTime >> first & ((1u << count) - 1));
    };
    std::tm local{.tm_sec = bits(0, 5) * 2,
                  .tm_min = bits(5, 6),
                  .tm_hour = bits(11, 5),
                  .tm_mday = bits(16, 5),
                  .tm_mon = bits(21, 4) - 1,
                  .tm_year = bits(25, 7) + kDosEpoch,
                  .tm_isdst = -1};
    return static_cast<VEV_TIME_T>(std::mktime(&local));
}

VEV_TIME_T WINAPI VevConvDosDateToTimeT(uint32_t date)
{
    return VevConvDosDateTimeToTimeT(date << 16);
}

uint32_t WINAPI VevConvTimeTToDosDateTime(VEV_TIME_T time)
{
    const std::time_t seconds = time;
    const std::tm* local = time == 0 ? nullptr : std::localtime(&seconds);
    if (!local || local->tm_year < kDosEpoch)
        return 0;
    return static_cast<uint32_t>(local->tm_year - kDosEpoch) << 25 | (local->tm_mon + 1) << 21 | local->tm_mday << 16 |
           local->tm_hour << 11 | local->tm_min << 5 | local->tm_sec / 2;
}

uint16_t WINAPI VevConvTimeTToDosDate(VEV_TIME_T time)
{
    return VevConvTimeTToDosDateTime(time) >> 16;
}
