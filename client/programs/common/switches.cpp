#include "client/programs/common/switches.h"

#include "platform/base/strings.h"

namespace programs {
namespace {

constexpr char kSigns[] = "/-";
constexpr char kEnds[] = " \r\n";
constexpr size_t kLongestSwitch = 63;

/// A program's path may hold both signs.
size_t EndOfProgramName(std::string_view line)
{
    if (line.starts_with('"'))
        return line.find('"', 1);
    return line.find_first_of(kSigns) == 0 ? 0 : line.find_first_of(kEnds);
}

} // namespace

std::vector<std::string> SwitchesIn(std::string_view commandLine)
{
    std::vector<std::string> switches;
    size_t end = EndOfProgramName(commandLine);
    for (size_t sign; (sign = commandLine.find_first_of(kSigns, end)) != commandLine.npos;) {
        end = commandLine.find_first_of(kEnds, sign);
        switches.push_back(base::ToUpper(commandLine.substr(sign, end - sign).substr(1, kLongestSwitch)));
    }
    return switches;
}

} // namespace programs
