#include "client/support/library/dates/pictures.h"

#include "orvex/client_support.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace support {
namespace {

constexpr int kFirstYear = 1900;
constexpr int kYearsInCentury = 100;
constexpr int kHoursOnDial = 12;

// The letters of a picture, and how often one is repeated to ask for a name or the century.
constexpr char kDay = 'd';
constexpr char kMonth = 'M';
constexpr char kYear = 'y';
constexpr size_t kAbbreviated = 3;
constexpr size_t kInFull = 4;

std::string Number(int value, bool twoDigits)
{
    return base::Format("%0*d", twoDigits ? 2 : 1, value);
}

std::string NameAt(std::span<const std::string> names, size_t index)
{
    return index < names.size() ? names[index] : "";
}

/// The order of a date that starts with this letter.
std::array<char, 3> OrderFrom(char first)
{
    if (first == kDay)
        return {kDay, kMonth, kYear};
    if (first == kYear)
        return {kYear, kMonth, kDay};
    return {kMonth, kDay, kYear};
}

std::string ShortDate(const std::string& picture, const tm& date)
{
    const auto holds = [&](const char* letters) { return picture.find(letters) != std::string::npos; };
    const size_t lastMonth = picture.rfind(kMonth);
    const bool hasSeparator = lastMonth != std::string::npos && lastMonth + 1 < picture.size();

    std::vector<std::string> numbers;
    for (const char letter : OrderFrom(picture[0])) {
        if (letter == kDay)
            numbers.push_back(Number(date.tm_mday, holds("dd")));
        else if (letter == kMonth)
            numbers.push_back(Number(date.tm_mon + 1, holds("MM")));
        else if (holds("yyy"))
            numbers.push_back(base::Format("%4d", date.tm_year + kFirstYear));
        else
            numbers.push_back(base::Format("%2d", date.tm_year % kYearsInCentury));
    }
    return base::Join(numbers, hasSeparator ? picture.substr(lastMonth + 1, 1) : "/");
}

/// A run of one letter, and the text that stands between it and the next.
struct Field {
    char letter = 0;
    size_t width = 0;
    std::string literal;
};

struct LongPicture {
    /// Without a letter, only the text with which the picture starts.
    Field weekday;
    std::vector<Field> fields;
};

LongPicture ParseLongPicture(std::string_view text)
{
    const auto takeRun = [&] {
        const Field run{text.front(), std::min(text.find_first_not_of(text.front()), text.size())};
        text.remove_prefix(run.width);
        return run;
    };
    LongPicture picture;
    if (text.starts_with("ddd"))
        picture.weekday = takeRun();
    for (bool quoted = false; !text.empty();) {
        const char next = text.front();
        if (!quoted && (next == kDay || next == kMonth || next == kYear)) {
            picture.fields.push_back(takeRun());
            continue;
        }
        if (next == '\'')
            quoted = !quoted;
        else
            (picture.fields.empty() ? picture.weekday : picture.fields.back()).literal += next;
        text.remove_prefix(1);
    }
    return picture;
}

std::string ValueOf(const Field& field, const International& settings, const tm& date)
{
    if (field.letter == kDay)
        return Number(date.tm_mday, field.width > 1);
    if (field.letter == kYear)
        return Number(field.width >= kInFull ? date.tm_year + kFirstYear : date.tm_year % kYearsInCentury, false);
    if (field.width < kAbbreviated)
        return Number(date.tm_mon + 1, field.width > 1);
    return NameAt(field.width >= kInFull ? settings.months : settings.shortMonths, date.tm_mon);
}

std::string LongDate(const International& settings, const tm& date, bool withWeekday)
{
    LongPicture picture = ParseLongPicture(settings.longDate);
    if (picture.fields.empty())
        picture = ParseLongPicture(kDefaultLongDate);

    std::string text;
    if (withWeekday) {
        if (picture.weekday.letter)
            text = NameAt(picture.weekday.width >= kInFull ? settings.days : settings.shortDays, date.tm_wday);
        text += picture.weekday.literal;
    }
    for (const char letter : OrderFrom(picture.fields.front().letter)) {
        const auto field = std::ranges::find(picture.fields, letter, &Field::letter);
        if (field != picture.fields.end())
            text += ValueOf(*field, settings, date) + field->literal;
    }
    return text;
}

} // namespace

std::string WordTime(const International& settings, const tm& time, unsigned flags)
{
    const bool has24Hours = settings.has24Hours || flags & VEV_TIME_24_HOURS;
    const int onDial = time.tm_hour % kHoursOnDial ? time.tm_hour % kHoursOnDial : kHoursOnDial;
    std::string text = Number(has24Hours ? time.tm_hour : onDial, settings.padsHours);
    text += settings.timeSeparator + Number(time.tm_min, true);
    if (!(flags & VEV_TIME_NO_SECONDS))
        text += settings.timeSeparator + Number(time.tm_sec, true);
    if (!has24Hours)
        text += " " + (time.tm_hour < kHoursOnDial ? settings.morningSuffix : settings.afternoonSuffix);
    return text;
}

std::string WordDate(const International& settings, const tm& date, unsigned flags)
{
    return flags & VEV_DATE_SHORT ? ShortDate(settings.shortDate, date)
                                  : LongDate(settings, date, !(flags & VEV_DATE_NO_WEEKDAY));
}

} // namespace support
