// Words dates and times after the pictures of the international settings.
#pragma once

#include <array>
#include <ctime>
#include <string>

namespace support {

constexpr char kDefaultLongDate[] = "ddd', 'MMMM' 'dd', 'yyyy";
constexpr int kDaysInWeek = 7;
constexpr int kMonthsInYear = 12;

struct International {
    bool has24Hours = false;
    bool padsHours = false;
    std::string timeSeparator;
    std::string morningSuffix;
    std::string afternoonSuffix;
    std::string shortDate;
    std::string longDate;

    std::array<std::string, kDaysInWeek> days;
    std::array<std::string, kDaysInWeek> shortDays;
    std::array<std::string, kMonthsInYear> months;
    std::array<std::string, kMonthsInYear> shortMonths;
};

/// The flags are those of TimeFormatTime and TimeFormatDate.
std::string WordTime(const International& settings, const tm& time, unsigned flags);
std::string WordDate(const International& settings, const tm& date, unsigned flags);

} // namespace support
