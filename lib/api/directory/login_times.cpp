#include "lib/api/directory/login_times.h"

#include "platform/base/strings.h"

namespace api {
namespace {

constexpr size_t kMostRanges = 3;
constexpr uint32_t kHoursPerDay = 24;
constexpr uint32_t kMinutesPerHour = 60;

/// An empty number counts as 0.
std::optional<uint32_t> ParseBelow(std::string_view digits, uint32_t limit)
{
    const auto value = digits.empty() ? 0 : base::ParseUnsigned(digits);
    return value && *value < limit ? value : std::nullopt;
}

std::optional<uint32_t> ParseMinuteOfDay(std::string_view time)
{
    const auto numbers = base::Split(time, ':');
    if (numbers.size() != 2)
        return std::nullopt;
    const auto hour = ParseBelow(numbers[0], kHoursPerDay);
    const auto minute = ParseBelow(numbers[1], kMinutesPerHour);
    if (!hour || !minute)
        return std::nullopt;
    return *hour * kMinutesPerHour + *minute;
}

std::optional<std::string> NormalizeRange(std::string_view range)
{
    const auto times = base::Split(range, '-');
    if (times.size() != 2)
        return std::nullopt;
    const auto start = ParseMinuteOfDay(times[0]);
    const auto end = ParseMinuteOfDay(times[1]);
    if (!start || !end || (*start >= *end && *end >= kMinutesPerHour))
        return std::nullopt;
    return base::Format("%02u:%02u-%02u:%02u", *start / kMinutesPerHour, *start % kMinutesPerHour,
                        *end / kMinutesPerHour, *end % kMinutesPerHour);
}

} // namespace

std::optional<std::string> NormalizeLoginTimes(std::string_view text)
{
    if (text.empty())
        return "";
    std::vector<std::string> ranges;
    for (const std::string_view range : base::Split(text, ',')) {
        const auto normal = NormalizeRange(range);
        if (!normal || ranges.size() == kMostRanges)
            return std::nullopt;
        ranges.push_back(*normal);
    }
    return base::Join(ranges, ",");
}

} // namespace api
