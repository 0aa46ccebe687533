#include "modules/objects/grid/day_text.h"

#include "platform/base/strings.h"

#include <algorithm>
#include <cstdlib>

namespace modules {
namespace {

constexpr int kMinutesPerQuarter = 15;
constexpr TimeOfDay kLastMinute{23, 59};

std::optional<TimeOfDay> ParseTime(std::string_view text)
{
    const auto twoDigits = [text](size_t at) { return std::atoi(std::string(text.substr(at, 2)).c_str()); };
    const size_t colon = text.find(':');
    if (colon == text.npos)
        return std::nullopt;
    return TimeOfDay{twoDigits(0), twoDigits(colon + 1)};
}

std::optional<TimeRange> ParseRange(std::string_view text)
{
    const size_t hyphen = text.find('-');
    if (hyphen == text.npos)
        return std::nullopt;
    const auto start = ParseTime(text.substr(0, hyphen)), end = ParseTime(text.substr(hyphen + 1));
    if (!start || !end)
        return std::nullopt;
    return TimeRange{*start, *end};
}

/// The directory lets a range run into the first hour of the next day.
int EndQuarter(const TimeRange& range)
{
    const bool passesMidnight = range.end.hour == 0 && range.end < range.start;
    return passesMidnight ? kQuartersPerDay : std::min(TimeToQuarter(range.end), kQuartersPerDay);
}

} // namespace

TimeOfDay QuarterToTime(int quarter)
{
    return {quarter / kQuartersPerHour, quarter % kQuartersPerHour * kMinutesPerQuarter};
}

int TimeToQuarter(TimeOfDay time)
{
    const int begun = (time.minute + kMinutesPerQuarter - 1) / kMinutesPerQuarter;
    return time.hour * kQuartersPerHour + std::clamp(begun, 0, kQuartersPerHour);
}

Quarters QuartersOf(std::string_view text)
{
    Quarters day;
    for (int count = 0; const std::string_view piece : base::Split(text, ',')) {
        const auto range = ParseRange(piece);
        if (++count > kMostRangesPerDay || !range || *range == TimeRange{})
            break;
        for (int quarter = std::max(TimeToQuarter(range->start), 0); quarter < EndQuarter(*range); ++quarter)
            day.set(quarter);
    }
    return day;
}

std::vector<TimeRange> RangesOf(const Quarters& day)
{
    std::vector<TimeRange> ranges;
    for (int quarter = 0; quarter < kQuartersPerDay; ++quarter) {
        if (!day[quarter])
            continue;
        if (quarter == 0 || !day[quarter - 1])
            ranges.push_back({.start = QuarterToTime(quarter)});
        ranges.back().end = QuarterToTime(quarter + 1);
    }
    return ranges;
}

std::string GetRangeText(const TimeRange& range)
{
    const TimeOfDay end = std::min(range.end, kLastMinute);
    return base::Format("%02d:%02d-%02d:%02d", range.start.hour, range.start.minute, end.hour, end.minute);
}

std::string DayTextOf(const Quarters& day)
{
    std::vector<std::string> pieces;
    for (const TimeRange& range : RangesOf(day))
        pieces.push_back(GetRangeText(range));
    return base::Join(pieces, ",");
}

} // namespace modules
