// The login times of one day, as quarter hours and as the directory's text: "08:00-12:00,13:00-17:00".
#pragma once

#include <bitset>
#include <string>
#include <string_view>
#include <vector>

namespace modules {

constexpr int kHoursPerDay = 24;
constexpr int kQuartersPerHour = 4;
constexpr int kQuartersPerDay = kHoursPerDay * kQuartersPerHour;
constexpr int kMostRangesPerDay = 3;

constexpr char kWholeDay[] = "00:00-23:59";

using Quarters = std::bitset<kQuartersPerDay>;

struct TimeOfDay {
    int hour = 0;
    int minute = 0;

    auto operator<=>(const TimeOfDay&) const = default;
};

/// The end is the first moment outside the range.
struct TimeRange {
    TimeOfDay start;
    TimeOfDay end;

    bool operator==(const TimeRange&) const = default;
};

/// When a quarter starts; the one after the last starts at 24:00.
TimeOfDay QuarterToTime(int quarter);
/// The first quarter that does not start before this time.
int TimeToQuarter(TimeOfDay time);

/// Reading ends at the first range that is malformed or "00:00-00:00".
Quarters QuartersOf(std::string_view text);
std::vector<TimeRange> RangesOf(const Quarters& day);

/// The directory has no hour 24, so the end of the day is written "23:59".
std::string GetRangeText(const TimeRange& range);
std::string DayTextOf(const Quarters& day);

} // namespace modules
