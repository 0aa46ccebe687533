/*
 * Converts between raw time values and the service's broken-down local times, using mktime for
 * normalising and daylight saving.
 */
#include "lib/print/print_time.h"

#include <ctime>

namespace print {

PrintTime PrintTime::FromRaw(VEV_TIME_T raw, int32_t zoneMinutes)
{
    const std::time_t time = raw;
    const std::tm* utc = raw == 0 ? nullptr : std::gmtime(&time);
    if (!utc)
        return {};
    // The zone difference gives standard time; normalising adds the daylight saving.
    std::tm local = *utc;
    // Positive differences lie west of UTC: 12:00 with 300 becomes 7:00. The minutes may go below
    // zero here, and mktime carries them into hours and days.
    local.tm_min -= zoneMinutes;
    if (std::mktime(&local) == -1)
        return {};
    const auto word = [](int field) { return static_cast<uint16_t>(field); };
    return {word(local.tm_sec),  word(local.tm_min),  word(local.tm_hour), word(local.tm_mday), word(local.tm_mon),
            word(local.tm_year), word(local.tm_wday), word(local.tm_yday), word(local.tm_isdst)};
}

PrintTime PrintTime::FromSeconds(uint32_t seconds)
{
    // 3725 seconds become 1:02:05; the date fields stay zero.
    return {.second = static_cast<uint16_t>(seconds % 60),
            .minute = static_cast<uint16_t>(seconds / 60 % 60),
            .hour = static_cast<uint16_t>(seconds / 3600)};
}

VEV_TIME_T PrintTime::Raw() const
{
    if (*this == PrintTime{})
        return 0;
    // An unknown daylight saving of -1 is kept as 65535, and the cast makes it -1 again.
    std::tm local{second, minute, hour, day, month, year, dayOfWeek, dayOfYear, static_cast<int16_t>(daylightSaving)};
    const std::time_t raw = std::mktime(&local);
    return raw == -1 ? 0 : static_cast<VEV_TIME_T>(raw);
}

} // namespace print
