// Times as the print service keeps them: broken down, in its own time zone.
#pragma once

#include "lib/wire/fields.h"
#include "orvex/types.h"

namespace print {

constexpr uint32_t kSecondsPerDay = 86400;

/// The fields of the standard library's tm. All zeros stand for no time.
struct PrintTime {
    uint16_t second;
    uint16_t minute;
    uint16_t hour;
    uint16_t day;
    uint16_t month;
    uint16_t year;
    uint16_t dayOfWeek;
    uint16_t dayOfYear;
    uint16_t daylightSaving;

    static PrintTime FromRaw(VEV_TIME_T raw, int32_t zoneMinutes);
    /// A span of less than a day.
    static PrintTime FromSeconds(uint32_t seconds);

    /// Takes the fields as the workstation's local time.
    VEV_TIME_T Raw() const;
    uint32_t MinutesOfDay() const { return hour * 60 + minute; }
    uint32_t SecondsOfDay() const { return MinutesOfDay() * 60 + second; }

    bool operator==(const PrintTime&) const = default;
};

void Fields(auto& io, wire::Record<PrintTime> auto& time)
{
    io(time.second, time.minute, time.hour, time.day, time.month, time.year, time.dayOfWeek, time.dayOfYear,
       time.daylightSaving, wire::Unused{6});
}

} // namespace print
