#include "modules/dvda/formats/configuration.h"

#include "modules/dvda/formats/lines.h"
#include "platform/base/strings.h"

namespace dvda {
namespace {

constexpr char kMasterMark[] = "@@@@";
constexpr char kSatelliteMark[] = "@@@!";
constexpr uint32_t kUsualMasterHour = 1;
constexpr uint32_t kUsualSatelliteHour = 4;
constexpr size_t kPaddedHeaderLength = 200;

/// What the lines of the exclusions and of the exceptions start with.
constexpr std::string_view kSectionKeys = "XE";
/// The key, the class letter and "=".
constexpr size_t kSectionPrefixLength = 3;

bool IsSectionLine(std::string_view line)
{
    return line.find_first_of(kSectionKeys) == 0;
}

void ParseSectionLine(std::string_view line, PatternLists& patterns)
{
    line = line.substr(0, line.find('\r'));
    if (const auto nameClass = IsSectionLine(line) && line.size() > 1 ? ClassOfLetter(line[1]) : std::nullopt)
        patterns[kSectionKeys.find(line[0])].push_back({*nameClass, std::string(After(line, kSectionPrefixLength))});
}

/// False for a line without a value, after which the service reads no further.
bool ParseHeaderLine(std::string_view line, Configuration& configuration, std::vector<std::string_view>& hours)
{
    const bool hasValue = line.find('=') != line.npos;
    const std::string_view value = After(After(line, line.find('=')), 1);
    if (line.starts_with('F'))
        configuration.indexFile = WithoutTrailing(value);
    else if (line.starts_with('P'))
        configuration.userPattern = value;
    else if (line.starts_with('M') && hasValue)
        configuration.satellite = value != kMasterMark;
    else if (line.starts_with('T') && hasValue && line[1] >= '0' && line[1] <= '7')
        hours.push_back(value.substr(0, 2));
    return hasValue;
}

} // namespace

Configuration ParseConfiguration(std::string_view value)
{
    Configuration configuration;
    std::vector<std::string_view> hours;
    bool inHeader = true;
    for (std::string_view line : StoredLines(value)) {
        if (inHeader) {
            line = WithoutLeading(line);
            inHeader = !IsSectionLine(line);
        }
        if (!inHeader)
            ParseSectionLine(line, configuration.patterns);
        else if (!ParseHeaderLine(line, configuration, hours))
            break;
    }

    // The place of a line decides its day, not its digit.
    hours.resize(configuration.rebuildHours.size());
    const uint32_t usualHour = configuration.satellite ? kUsualSatelliteHour : kUsualMasterHour;
    for (size_t day = 0; day < hours.size(); ++day)
        configuration.rebuildHours[day] = TakeNumber(hours[day]).value_or(usualHour);
    return configuration;
}

std::string FormatConfiguration(const Configuration& configuration, Storage storage)
{
    std::string text = base::Format("M=%s\n", configuration.satellite ? kSatelliteMark : kMasterMark);
    text += "P=" + configuration.userPattern.substr(0, kLongestUserPattern) + '\n';
    for (int day = 0; const uint32_t hour : configuration.rebuildHours)
        text += base::Format("T%d=%02u00\n", day++, hour);

    text += "F=";
    if (storage == Storage::Records)
        text.resize(kPaddedHeaderLength - 1, ' ');
    else
        text += configuration.indexFile;
    text += '\n';

    for (const size_t list : {kExclusions, kExceptions}) {
        for (const CDvdaPatternEntry& entry : configuration.patterns[list])
            text += std::string{kSectionKeys[list], LetterOf(entry.nameClass), '='} + entry.text + '\n';
    }
    return text.append(2, '\0');
}

size_t CostOf(const CDvdaPatternEntry& exclusion)
{
    return kSectionPrefixLength + exclusion.text.size() + 1;
}

} // namespace dvda
