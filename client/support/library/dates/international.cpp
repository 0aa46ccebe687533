// The process's copy of the international settings, and the exports that use it.
#include "client/support/library/dates/pictures.h"
#include "client/support/library/resources.h"
#include "orvex/client_support.h"
#include "platform/base/guarded.h"
#include "platform/base/library.h"
#include "platform/base/strings.h"

namespace support {
namespace {

constexpr char kSection[] = "intl";
constexpr size_t kLongestSuffix = 4;
constexpr size_t kLongestShortPicture = 11;
constexpr size_t kLongestLongPicture = 34;
constexpr size_t kLongestName = 63;

International g_settings;

std::string ReadSetting(const char* key, const char* fallback, size_t longest)
{
    std::string text(longest, '\0');
    text.resize(GetProfileStringA(kSection, key, fallback, text.data(), longest + 1));
    return text;
}

void LoadNames(std::span<std::string> names, UINT id)
{
    for (std::string& name : names)
        name = base::LoadText(Resources(), id++).substr(0, kLongestName);
}

void ReadSettings(International& settings)
{
    settings.has24Hours = GetProfileIntA(kSection, "iTime", 0);
    settings.padsHours = GetProfileIntA(kSection, "iTLzero", 1);
    settings.timeSeparator = ReadSetting("sTime", ":", 1);
    settings.morningSuffix = ReadSetting("s1159", "AM", kLongestSuffix);
    settings.afternoonSuffix = ReadSetting("s2359", "PM", kLongestSuffix);
    settings.shortDate = ReadSetting("sShortDate", "MM/dd/yy", kLongestShortPicture);
    settings.longDate = ReadSetting("sLongDate", kDefaultLongDate, kLongestLongPicture);
    if (settings.days.front().empty()) {
        LoadNames(settings.days, IDS_FIRST_DAY);
        LoadNames(settings.shortDays, IDS_FIRST_SHORT_DAY);
        LoadNames(settings.months, IDS_FIRST_MONTH);
        LoadNames(settings.shortMonths, IDS_FIRST_SHORT_MONTH);
    }
}

char* Give(decltype(WordTime) word, const tm* time, UINT flags, char* out, size_t size)
{
    if (out)
        *out = '\0';
    if (out && time)
        base::Guarded([&] { base::CopyText({out, size}, word(g_settings, *time, flags)); });
    return out;
}

const tm* Now()
{
    const time_t now = std::time(nullptr);
    return std::localtime(&now);
}

int LoadName(UINT firstId, int index, int count, char* buffer, int size)
{
    return index >= 0 && index < count && size > 0 ? LoadStringA(Resources(), firstId + index, buffer, size) : 0;
}

} // namespace
} // namespace support

int WINAPI TimeResetInternational()
{
    base::Guarded([] { support::ReadSettings(support::g_settings); });
    return 0;
}

char* WINAPI TimeFormatTime(char* out, const tm* time, UINT flags)
{
    return support::Give(support::WordTime, time, flags, out, VEV_TIME_TEXT_SIZE);
}

char* WINAPI TimeFormatDate(char* out, const tm* time, UINT flags)
{
    return support::Give(support::WordDate, time, flags, out, VEV_DATE_TEXT_SIZE);
}

char* WINAPI TimeGetCurTime(char* out, UINT flags)
{
    return TimeFormatTime(out, support::Now(), flags);
}

char* WINAPI TimeGetCurDate(char* out, UINT flags)
{
    return TimeFormatDate(out, support::Now(), flags);
}

int WINAPI LoadDayString(int day, BOOL abbreviated, char* buffer, int size)
{
    return support::LoadName(abbreviated ? IDS_FIRST_SHORT_DAY : IDS_FIRST_DAY, day, support::kDaysInWeek, buffer,
                             size);
}

int WINAPI LoadMonthString(int month, BOOL abbreviated, char* buffer, int size)
{
    return support::LoadName(abbreviated ? IDS_FIRST_SHORT_MONTH : IDS_FIRST_MONTH, month, support::kMonthsInYear,
                             buffer, size);
}
